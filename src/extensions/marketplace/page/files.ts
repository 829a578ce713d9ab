/*
 * Resolves a key of name and version to the contents of a package, preferring the installed copy
 * when its version is the same and asking for the published files otherwise.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  readExtensionFilesInjectable,
  readPublishedExtensionFilesInjectable,
} from "#extensions/package-files/contracts.ts";
import { installedPublicExtensionsStateInjectable } from "./installed-state.ts";

/** The texts and pictures of a package, by name and version: from the disk where it is installed. */
export const filesOfPublicExtensionInjectable = getInjectable({
  id: "files-of-public-extension",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, id: string) => {
    const end = id.lastIndexOf("@");
    const [name, version] = [id.slice(0, end), id.slice(end + 1)];

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        const installed = (await di.inject(installedPublicExtensionsStateInjectable)).get(name);

        if (installed?.version === version) {
          return di.inject(readExtensionFilesInjectable)(installed.packageJsonPath);
        }

        const read = await di.inject(readPublishedExtensionFilesInjectable)(name, version);

        // A failure becomes an ordinary value, which readers tell apart by its missing "manifest"
        // key.
        return read.isOk ? read.value : { failure: read.error };
      },
    }).value;
  },
});
