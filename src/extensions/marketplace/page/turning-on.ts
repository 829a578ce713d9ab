/*
 * Switches an installed extension off or on by changing its record, and counts the switch once the
 * change is done.
 */
import { make } from "#core/container/injectable.ts";
import { changePublicExtensionInjectable } from "./store.ts";
import { tellOfMarketplaceInjectable } from "./telemetry.ts";

type Options = {
  readonly uiOrigin: string;
  readonly byOstrel?: boolean;
  readonly byOrganization?: boolean;
};

/** Turns an installed extension off or on, in every window. */
export const setPublicExtensionDisabledInjectable = make(
  "set-public-extension-disabled",
  (di) =>
    async (
      name: string,
      disabled: boolean,
      { uiOrigin, byOstrel = false, byOrganization = false }: Options,
    ): Promise<void> => {
      // "Enabled" is stored as undefined, never as false. Turning off keeps an earlier reason for
      // having been turned off.
      await di.inject(changePublicExtensionInjectable)(name, (extension) => ({
        ...extension,
        disabled: disabled || undefined,
        // Who turns it on lets it try again.
        turnedOffBecause: disabled ? extension.turnedOffBecause : undefined,
      }));
      // Counts as the user's doing unless Ostrel or the organization asked for it.
      di.inject(tellOfMarketplaceInjectable)(
        disabled ? "disable" : "enable",
        !byOstrel && !byOrganization,
        { extensionName: name, uiOrigin },
      );
    },
);
