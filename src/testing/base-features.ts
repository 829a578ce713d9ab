/*
 * Two lists of features, one for the main process and one for the window, which
 * getApplicationStubForTesting appends to the features that a test names. It puts each side's
 * features through a Set, so a test may name one of these as well without registering it twice.
 */
import { appPathsSetupMainFeature } from "#core/application-paths/main/feature.ts";
import { appPathsSetupRendererFeature } from "#core/application-paths/page/feature.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { persistentStorageMainFeature } from "#storage/configuration-stores/main/feature.ts";
import { persistentStorageRendererFeature } from "#storage/configuration-stores/page/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { persistedStateForRendererFeature } from "#storage/persisted-state/page/feature.ts";

// What an application in a test has besides the features under test: it knows its folders, and keeps things.

export const mainBaseFeatures: readonly Feature[] = [
  applicationFeature,
  fsFeature,
  appPathsSetupMainFeature,
  persistentStorageMainFeature,
  persistedStateForMainFeature,
];

/**
 * Main and window are separate containers, so what both need stands in both lists.
 */
export const windowBaseFeatures: readonly Feature[] = [
  applicationFeature,
  fsFeature,
  appPathsSetupRendererFeature,
  persistentStorageRendererFeature,
  persistedStateForRendererFeature,
];
