import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as hostPackageLinks from "../host-package-links.ts";
import * as instructions from "../instructions.ts";
import * as servedPackages from "../served-packages.ts";

/** The lessons for developers of extensions. Few windows need them, so they are loaded when one does. */
export const extensionTeachingFeature = getFeature({
  id: "extension-teaching",
  register: (di) =>
    registerInjectablesFromModules(di, [hostPackageLinks, instructions, servedPackages]),
});
