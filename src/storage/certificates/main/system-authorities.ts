import { getCACertificates } from "node:tls";
import { implement } from "#core/shared-functions/contracts.ts";
import { requestSystemCAsInjectionToken } from "../contracts.ts";

/** On Linux the same certificate often lies in several places. */
export const requestSystemCAs = implement(
  requestSystemCAsInjectionToken,
  () => async () => [...new Set(getCACertificates("system"))],
  { causesSideEffects: true },
);
