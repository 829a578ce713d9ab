import { applicationFeature } from "#core/application/feature.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";

// What containers in tests have besides the features under test. They are loaded in Node.js and in pages.

export const mainBaseFeatures: readonly Feature[] = [applicationFeature, fsFeature];

export const windowBaseFeatures: readonly Feature[] = [applicationFeature, fsFeature];
