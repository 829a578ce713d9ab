import { make } from "#core/container/injectable.ts";
import { reservePublicExtensionInjectable } from "../versions-on-disk.ts";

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
