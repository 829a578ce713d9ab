import { appPathsSetupMainFeature } from "#core/application-paths/main/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { clearStateOnFlagInjectable } from "./clear-state.ts";

const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(clearStateOnFlagInjectable, () => ({ run: () => {} }))],
});

export const clearStateMainFeature = getFeature({
  id: "clear-state-main",
  register: (di) => di.register(clearStateOnFlagInjectable, testUtilRunnableInjectable),
  dependencies: [
    appPathsSetupMainFeature,
    electronMainFeature,
    fsMainFeature,
    loggerFeature,
    utilityFeature,
    varsFeature,
  ],
});
