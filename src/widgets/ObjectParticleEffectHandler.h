#pragma once

#include "engine/Component.h"
#include "names/StageType.h"

// Bursts of particles over a building. Many callers know it only by its stage.
struct ObjectParticleEffectHandler {
  // Nothing where the chapter has no such building.
  static void Show(StageType stage);

  // `place` is the ground below the middle of a building's walls, `scale` how many times larger than a house's its
  // ground is, and `roof` where its roof is, seen from the building's own place.
  struct Anchor {
    Vec3 place;
    float scale;
    Vec3 roof;
  };
  static Anchor AnchorOf(const Ref<Component>& building);
  static void Show(const Ref<Component>& building);

  static void ShowTruckDepoParticleEffect() { Show(StageType::TruckInstantiate); }
  static void ShowDumpYardParticleEffect() { Show(StageType::DumpYard); }
  static void ShowInciretorParticleEffect() { Show(StageType::Incinerator); }
  static void ShowSeparationParticleEffect() { Show(StageType::Separation); }
  static void ShowRecyclingParticleEffect() { Show(StageType::Recycling); }
  static void ShowPowerPlantParticleEffect() { Show(StageType::PowerPlant); }
  static void ShowBrickFactoryParticleEffect() { Show(StageType::BrickFactory); }
  static void ShowWoodFactoryParticleEffect() { Show(StageType::WoodFactory); }
  static void ShowGlassFactoryParticleEffect() { Show(StageType::GlassFactory); }
  static void ShowCementFactoryParticleEffect() { Show(StageType::CementFactory); }
  static void ShowIronAndSteelFactoryParticleEffect() { Show(StageType::IronAndSteelFactory); }
  static void ShowComposterParticleEffect() { Show(StageType::Composter); }
  static void ShowWaterMunicipalityParticleEffect() { Show(StageType::WaterMunicipality); }
  static void PlayMunicipalityParticle() { Show(StageType::Municipality); }
};
