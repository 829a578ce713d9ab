/*
 * Answers whether a space can be deleted by sending its name over a request channel, so the
 * decision falls to the channel's handler.
 */
import { provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { canDeleteSpaceChannel, canDeleteSpaceInjectionToken } from "#spaces/catalog/contracts.ts";

export const canDeleteSpaceInjectable = provide(
  canDeleteSpaceInjectionToken,
  (di) => (spaceName) =>
    di.inject(requestFromChannelInjectionToken)(canDeleteSpaceChannel, { spaceName }),
);
