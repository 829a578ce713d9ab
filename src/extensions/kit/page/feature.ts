import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as hostPackages from "./host-packages/registrations.js";
import * as importGuards from "./import-guards.ts";
import * as libraries from "./libraries.ts";
import * as modulesOfNode from "./modules-of-node.ts";
import * as namespaces from "./namespaces.ts";

/** All that extensions may import. It is as large as the application, so it is loaded before the first of them. */
export const extensionDevelopmentFeature = getFeature({
  id: "extension-development",
  register: (di) =>
    registerInjectablesFromModules(di, [
      importGuards,
      hostPackages,
      libraries,
      modulesOfNode,
      namespaces,
    ]),
});
