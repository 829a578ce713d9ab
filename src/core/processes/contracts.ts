import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { PlatformFacts } from "#core/platform/contracts.ts";

/** Main answers a window once it has loaded itself. Its environment is for the programs that windows run. */
export const applicationHasLoadedChannel = getRequestChannel<
  void,
  { readonly environment: Readonly<Record<string, string>> }
>("application-has-loaded");

/** A window asks for the facts before it fills its container. */
export const platformFactsChannel = getRequestChannel<void, PlatformFacts>("platform-facts");
