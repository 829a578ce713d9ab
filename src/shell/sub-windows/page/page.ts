/*
 * Ties a sub-window's page to its document. The ref of the window is read from the search params
 * of the address that main loaded, and the name is written to the document's title.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { parseSubWindowSearchParams } from "../contracts.ts";
import { setNameOfPageInjectionToken } from "./contracts.ts";

export const subWindowRefInjectable = getInjectable({
  id: "sub-window-ref",
  injectionToken: subWindowRefInjectionToken,
  tags: [subWindowOnly],
  causesSideEffects: true,
  // There is no fallback: what the page asks main about itself is asked with this ref.
  instantiate: () => expectDefined(parseSubWindowSearchParams(location.search)),
});

export const setNameOfPageInjectable = getInjectable({
  id: "set-name-of-page",
  injectionToken: setNameOfPageInjectionToken,
  tags: [subWindowOnly],
  causesSideEffects: true,
  instantiate: () => (name) => {
    document.title = name;
  },
});
