/*
 * Registers the block that lists installed extensions, and depends on the preferences that give it
 * a page and on the package files feature, from whose contracts its rows take their icon.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { extensionFilesWindowFeature } from "#extensions/package-files/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as installedBlock from "./installed-block.tsx";

/** Lists all installed extensions in the preferences. */
export const installedExtensionsPreferencesFeature = getFeature({
  id: "installed-extensions-preferences",
  register: (di) => registerInjectablesFromModules(di, [installedBlock]),
  dependencies: [extensionFilesWindowFeature, preferencesFeature],
});
