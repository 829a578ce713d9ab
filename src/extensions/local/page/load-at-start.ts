/*
 * Hands the installed local extensions to the shared loading at start, once their stored map is
 * there, and describes each by the directory of its package.json.
 */
import { getDirnameOfPathInjectionToken } from "#core/basics/contracts.ts";
import { getLoadingAtStartBunch } from "#extensions/runtime/stored-extensions/contracts.ts";
import { installedExtensionsInjectionToken } from "../contracts.ts";

export const loadLocalExtensions = getLoadingAtStartBunch({
  id: "local-extension-load",
  getExtensions: (di) => di.inject(installedExtensionsInjectionToken).promise(),
  describe: (di, packageJsonPath) =>
    `the extension in ${di.inject(getDirnameOfPathInjectionToken)(packageJsonPath)}`,
});
