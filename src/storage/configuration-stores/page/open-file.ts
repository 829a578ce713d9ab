import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createFileModel } from "../file-model.ts";
import { readContentInjectable } from "../read-content.ts";
import { getConfigurationFileModelInjectable } from "../sides.ts";

/**
 * Main migrates and writes the file, so what a window changes here stays in its memory. Without a readable
 * file the window starts with nothing, and main tells it the rest.
 */
export const getConfigurationFileModel = getInjectable({
  id: "get-configuration-file-model",
  injectionToken: getConfigurationFileModelInjectable,
  instantiate: (di) => {
    const readContent = di.inject(readContentInjectable);
    const logError = di.inject(logErrorInjectionToken);

    const readIfPossible = (path: string) => {
      try {
        return readContent(path);
      } catch (error) {
        logError("[BASE-STORE]: could not read a file, so what main holds takes its place", error);

        return {};
      }
    };

    return (path, options) =>
      createFileModel({ ...options, path, content: readIfPossible(path), write: noop });
  },
});
