export * from "#core/container/features/feature.ts";
export {
  asAntiFeatureFlagged,
  asFeatureFlagged,
  preventRegistrationOfNonProductionOverrides,
} from "#core/container/features/feature-flagged.ts";
export * from "#core/container/features/register-feature.ts";
