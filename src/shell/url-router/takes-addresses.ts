import { getRequestChannel } from "#core/messaging/contracts.ts";

/** The page of the application window tells main with this that it takes addresses from now on. */
export const takesAddressesChannel = getRequestChannel("takes-ostrel-addresses");
