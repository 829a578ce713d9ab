/*
 * Registers the check for private hosts together with its implementation.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { isPrivateHostInjectable } from "../private-hosts.ts";
import * as privateHosts from "./private-hosts.ts";

export const aiSkillsFeatureForMain = getFeature({
  id: "ai-skills-for-main",
  register: (di) => {
    registerInjectablesFromModules(di, [privateHosts]);
    // Registered by itself, since the module above imports this injectable but doesn't export it.
    di.register(isPrivateHostInjectable);
  },
  dependencies: [sharedFunctionsMainFeature],
});
