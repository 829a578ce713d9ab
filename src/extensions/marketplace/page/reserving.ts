import { make } from "#core/container/injectable.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import type { InstalledPublicExtension } from "../installed-extension.ts";
import { reservePublicExtensionInjectable } from "../versions-on-disk.ts";
import {
  installationPhasesInjectable,
  installedPublicExtensionsStateInjectable,
  setInstallationPhaseInjectable,
} from "./installed-state.ts";

/**
 * Does work on an extension that no other window may do at the same time. Where one does already, the work is left
 * out, or waits.
 */
export const withReservationInjectable = make(
  "with-reservation-of-public-extension",
  (di) =>
    async (
      name: string,
      options: { readonly waits: boolean },
      work: () => Promise<void>,
    ): Promise<void> => {
      const working = new AbortController();
      const reserve = di.inject(reservePublicExtensionInjectable);

      for await (const isReserved of reserve(name, options, working.signal)) {
        if (isReserved) {
          await work().finally(() => working.abort());
        }
      }
    },
);

type Work = (installed: InstalledPublicExtension | undefined) => Promise<void>;

/** Works on an extension in this window alone, unless a window does so already or no extension is to run. */
export const workOnPublicExtensionInjectable = make(
  "work-on-public-extension",
  (di) =>
    async (name: string, work: Work): Promise<void> => {
      const setPhase = di.inject(setInstallationPhaseInjectable);

      if (
        di.inject(extensionInstallationIsBlockedInjectionToken) ||
        di.inject(installationPhasesInjectable).has(name)
      ) {
        return;
      }

      setPhase(name, "resolving");

      try {
        await di.inject(withReservationInjectable)(name, { waits: false }, async () =>
          work((await di.inject(installedPublicExtensionsStateInjectable)).get(name)),
        );
      } finally {
        setPhase(name);
      }
    },
);
