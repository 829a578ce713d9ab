import { make } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { keepSessionText, takeSessionTexts } from "#core/utilities/page/session-texts.ts";
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import { textsForOtherWindowInjectionToken } from "../contracts.ts";

/** What the user has typed and not saved. It may be secret, so it goes from window to window, and is on no disk. */
export type TypedTexts = Readonly<Record<string, string>>;

/**
 * Takes what the user has typed in a tab, or in all tabs of this window, and what else another window has to know of
 * that tab.
 */
export const takeTypedTextsInjectable = make(
  "take-typed-texts",
  (di) =>
    (tabId: string, { ofAllTabs = false } = {}): TypedTexts =>
      Object.assign(
        {},
        ...di
          .injectMany(unsavedTextsInjectionToken)
          .map(({ beginningOfKeys }) =>
            takeSessionTexts(`${beginningOfKeys}${ofAllTabs ? "" : `${tabId} `}`),
          ),
        ...di.injectMany(textsForOtherWindowInjectionToken).map((getTexts) => getTexts(tabId)),
      ),
);

export const keepTypedTexts = (texts: TypedTexts): void => {
  for (const [key, text] of Object.entries(texts)) {
    keepSessionText(key, text);
  }
};

/** By which a window asks for what belongs to the tab that it takes over. */
export const takeTypedTextsChannel = getRequestChannel<string, TypedTexts>("take-typed-texts");

export const takeTypedTextsListener = getWindowRequestListenerInjectableBunch({
  id: "take-typed-texts",
  channel: takeTypedTextsChannel,
  windows: ["application"],
  handler: {
    consumptions: [],
    instantiate: (di) => () => (tabId) => di.inject(takeTypedTextsInjectable)()(tabId),
  },
});
