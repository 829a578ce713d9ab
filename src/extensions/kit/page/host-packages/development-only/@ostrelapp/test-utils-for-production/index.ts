export { createContainer } from "#core/container/container.ts";
export { cleanupFeatureCore, registerFeature } from "#core/container/features/register-feature.ts";
