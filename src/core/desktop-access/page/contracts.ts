import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MainProcess } from "#desktop/connection/main-process.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import type { Services } from "#desktop/connection/services.ts";

/** What a window reaches the main process through. */
export const mainProcessInjectionToken = getServiceInjectionToken<MainProcess>("main-process");

/** What this page does for the main process: the services that `startPage` was given. */
export const pageServicesInjectionToken = getServiceInjectionToken<Services<Peer>>("page-services");
