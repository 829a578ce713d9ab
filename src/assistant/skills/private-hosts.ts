import { getSharedFunction } from "#core/shared-functions/contracts.ts";

/** Whether a host lies in the user's own network, or is his machine. */
export const isPrivateHostInjectable =
  getSharedFunction<(host: string) => Promise<boolean>>("is-private-host");
