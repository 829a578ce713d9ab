import { make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { reservePublicExtensionInjectable } from "../versions-on-disk.ts";

/** The extensions that a window is changing, by name, each with what resolves once it is done. */
export const reservedExtensionsInjectable = make(
  "reserved-public-extensions",
  () => new Map<string, Promise<void>>(),
);

export const reservePublicExtensionImplementation = implement(
  reservePublicExtensionInjectable,
  (di) =>
    async function* (name, { waits }, signal) {
      const reserved = di.inject(reservedExtensionsInjectable);

      while (reserved.has(name)) {
        if (!waits) {
          yield false;

          return;
        }

        await reserved.get(name);
      }

      if (signal.aborted) {
        return;
      }

      const end = new Promise<void>((resolve) => {
        onAbort(signal, resolve);
      });
      reserved.set(name, end);
      // Also while nobody reads on.
      void end.then(() => reserved.delete(name));

      yield true;
      await end;
    },
);
