import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import type { Services } from "#desktop/connection/services.ts";

/** The connection of a window to the main process. */
export const mainProcessInjectionToken = getServiceInjectionToken<MainProcess>("main-process");

/** The services of this page for the main process, which `startPage` was given. */
export const pageServicesInjectionToken = getServiceInjectionToken<Services<Peer>>("page-services");
