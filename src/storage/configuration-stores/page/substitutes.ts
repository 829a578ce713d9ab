import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { getFileModelForTests } from "../substitutes.ts";
import { getConfigurationFileModel } from "./open-file.ts";

/** Nobody answers synchronously in tests, so a window learns what main has loaded a little later. */
export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(getConfigurationFileModel, () => getFileModelForTests)],
});
