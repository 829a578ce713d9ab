import { ostrelIdWindowFeature } from "#account/tokens/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as governance from "./governance.ts";
import * as warning from "./warning.ts";

/** Reads from the token of the signed-in user which extensions the organisation allows. */
export const extensionGovernanceFeature = getFeature({
  id: "extension-governance",
  register: (di) => registerInjectablesFromModules(di, [governance, warning]),
  dependencies: [ostrelIdWindowFeature],
});
