import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createFileModel } from "../file-model.ts";
import { readContentInjectable } from "../read-content.ts";
import { configurationFilesChannel, getConfigurationFileModelInjectable } from "../sides.ts";

/**
 * Main migrates and writes the file, so what a window changes here stays in its memory. What main
 * has not opened the window reads by itself. Without a readable file it starts with nothing, and main tells it
 * the rest.
 */
export const getConfigurationFileModel = getInjectable({
  id: "get-configuration-file-model",
  injectionToken: getConfigurationFileModelInjectable,
  instantiate: async (di) => {
    const files = await di.inject(requestFromChannelInjectionToken)(configurationFilesChannel);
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
      createFileModel({
        ...options,
        path,
        content: files[path] ?? readIfPossible(path),
        write: noop,
      });
  },
});
