/*
 * Keeps an error notification for each local extension whose new build failed to load. A reaction
 * derives the failures from the listing, and `show` compares them with what `shown` remembers. A
 * notification goes once its failure is over or its message differs. The instant starts this in
 * the application window.
 */
import { reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { localExtensionListingInjectionToken } from "#extensions/local/contracts.ts";
import { generationOfExtensionInjectionToken } from "#extensions/runtime/contracts.ts";

const failures: readonly string[] = ["failed", "corrupted", "incompatible"];

/** Tells a developer that his last build doesn't load, until one does. */
export const tellOfFailedBuildsInjectable = make("tell-of-failed-builds", (di) => {
  const { value: listing } = di.inject(localExtensionListingInjectionToken);
  const getGeneration = di.inject(generationOfExtensionInjectionToken);
  const [showError] = di.injectMany(showErrorNotificationInjectionToken);
  // By the path of package.json. `hide` is kept, as it is the way to close a notification later.
  const shown = new Map<string, { readonly message: string; readonly hide: () => void }>();

  const getFailedBuilds = () =>
    new Map(
      listing.get().flatMap(({ id, packageJsonPath, status, errorMessage }) =>
        // What failed at the start already is told elsewhere.
        failures.includes(status) && getGeneration(packageJsonPath) > 0
          ? [[packageJsonPath, `Ostrel could not load the new build of ${id}: ${errorMessage}`]]
          : [],
      ),
    );

  const show = (failed: ReadonlyMap<string, string>) => {
    // This loop has to come first: it drops an entry whose message has changed, so that the next
    // loop shows the new message.
    for (const [path, { message, hide }] of shown) {
      if (failed.get(path) !== message) {
        hide();
        shown.delete(path);
      }
    }

    for (const [path, message] of failed) {
      if (showError && !shown.has(path)) {
        const hide = showError(message, { id: `extension-build-failed:${path}`, timeout: 0 });
        shown.set(path, { message, hide });
      }
    }
  };

  // Each run derives a new Map, so `show` is also called when no failure has changed and must
  // leave those alone. `fireImmediately` covers failures that are listed before this starts.
  return () => reaction(getFailedBuilds, show, { fireImmediately: true });
});

export const tellOfFailedBuildsInstant = getInstantInjectableBunch({
  id: "tell-of-failed-builds-of-extensions",
  windows: ["application"],
  run: { instantiate: (di) => () => di.inject(tellOfFailedBuildsInjectable)() },
});
