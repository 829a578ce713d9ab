import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { unsavedTextsRequest } from "#core/desktop-operations/contracts.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { findSessionTexts } from "#core/utilities/page/session-texts.ts";
import { handOverInjectable } from "./hand-over.ts";

/** Holds up a window that the user closes while it has texts that would go with it. Main then asks him. */
export const keepingOfUnsavedTextsInjectable = getInjectable({
  id: "keeping-of-unsaved-texts",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const services = di.inject(pageServicesInjectionToken);
    const handOver = di.inject(handOverInjectable);

    const find = () =>
      di
        .injectMany(unsavedTextsInjectionToken)
        .map(({ beginningOfKeys, getNames }) => ({
          keys: findSessionTexts(beginningOfKeys),
          getNames,
        }))
        .filter(({ keys }) => keys.length > 0);

    return {
      run: () => {
        services.onRequest(unsavedTextsRequest, async () => {
          // What was typed a moment ago may not be kept yet.
          handOver();

          return (await Promise.all(find().map(({ keys, getNames }) => getNames(keys)))).flat();
        });

        // The texts are there again for the page that follows.
        let isFollowed = false;
        navigation.addEventListener("navigate", ({ destination }) => {
          isFollowed = !destination.sameDocument;
        });

        addEventListener("beforeunload", (event) => {
          if (!isFollowed && find().length > 0) {
            event.preventDefault();
          }

          isFollowed = false;
        });
      },
    };
  },
});
