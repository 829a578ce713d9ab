import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// The address of the window's page

const getPartOfAddress = (id: string) => getServiceInjectionToken<string>(id);

/** "ostrel.localhost:41234" */
export const hostInjectionToken = getPartOfAddress("host");
export const hostnameInjectionToken = getPartOfAddress("hostname");
export const portInjectionToken = getPartOfAddress("port");
/** "https:" */
export const protocolInjectionToken = getPartOfAddress("protocol");
