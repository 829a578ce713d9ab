import { getInjectable } from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createFileModel } from "../file-model.ts";
import { readContentInjectable } from "../read-content.ts";
import { getConfigurationFileModelInjectable } from "../sides.ts";

/** Main migrates and writes the file, so what a window changes here stays in its memory. */
export const getConfigurationFileModel = getInjectable({
  id: "get-configuration-file-model",
  injectionToken: getConfigurationFileModelInjectable,
  instantiate: (di) => {
    const readContent = di.inject(readContentInjectable);

    return (path, options) =>
      createFileModel({ ...options, path, content: readContent(path), write: noop });
  },
});
