import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { applicationFeatureForElectronMain } from "#core/application/main/feature.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { logsExportFeature } from "#core/log-export/main/feature.ts";
import { loggerFeatureForMain } from "#core/logging/main/feature.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "#core/platform/main/feature.ts";
import { runManyOfSlowRunnablesFeature } from "#core/run-many/slow-runnables/feature.ts";
import { runManyPerformanceLoggingFeature } from "#core/run-many/timing/feature.ts";
import { applicationMenuMainFeature } from "#shell/application-menu/main/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { computedChannelFeatureForMain } from "#shell/computed-channels/main/feature.ts";
import { electronMainFeature } from "#shell/desktop-shell/main/feature.ts";
import { messagingFeatureForMain } from "#shell/messaging/main/feature.ts";
import {
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
} from "#shell/windows/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";

/** What the main process is made of, in the order of registration. Dependencies come first by themselves. */
export const mainFeatures: readonly Feature[] = [
  varsMainFeature,
  applicationInformationFeature,
  applicationFeatureForElectronMain,
  fsMainFeature,
  fetchMainFeature,
  computedChannelFeatureForMain,
  ostrelCliMainFeature,
  messagingFeatureForMain,
  electronMainFeature,
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
  applicationMenuMainFeature,
  runManyPerformanceLoggingFeature,
  loggerFeatureForMain,
  runManyOfSlowRunnablesFeature,
  logsExportFeature,
  environmentVariablesMainFeature,
];
