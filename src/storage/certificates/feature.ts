import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as substitutes from "./substitutes.ts";
import * as trustedAuthorities from "./trusted-authorities.ts";

/** Tells which certificate authorities the application trusts, and reads certificates. */
export const certificatesFeature = getFeature({
  id: "certificates",
  register: (di) =>
    registerInjectablesFromModules(di, [contracts, substitutes, trustedAuthorities]),
});
