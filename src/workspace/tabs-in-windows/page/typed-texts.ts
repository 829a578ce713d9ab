import { make } from "#core/container/injectable.ts";
import { unsavedTextsInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { keepSessionText, takeSessionTexts } from "#core/utilities/page/session-texts.ts";
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import { textsForTabWindowInjectionToken } from "../contracts.ts";

/** What the user has typed and not saved. It may be secret, so it goes from window to window, and is on no disk. */
export type TypedTexts = Readonly<Record<string, string>>;

/** Takes it from this window: all of it, or what he has typed in a tab of the main view. */
export const takeTypedTextsInjectable = make(
  "take-typed-texts",
  (di) =>
    (tabId?: string): TypedTexts =>
      Object.fromEntries(
        di
          .injectMany(unsavedTextsInjectionToken)
          .flatMap(({ beginningOfKeys }) =>
            Object.entries(
              takeSessionTexts(`${beginningOfKeys}${tabId === undefined ? "" : `${tabId} `}`),
            ),
          ),
      ),
);

export const keepTypedTexts = (texts: TypedTexts): void => {
  for (const [key, text] of Object.entries(texts)) {
    keepSessionText(key, text);
  }
};

/** What is typed in a tab, and what else its own window has of it. */
export const textsForTabWindowInjectable = make(
  "all-texts-for-tab-window",
  (di) =>
    (tabId: string): TypedTexts =>
      Object.assign(
        di.inject(takeTypedTextsInjectable)(tabId),
        ...di.injectMany(textsForTabWindowInjectionToken).map((getTexts) => getTexts(tabId)),
      ),
);

/** By which a window asks for what belongs to the tab that it takes over. */
export const takeTypedTextsChannel = getRequestChannel<string, TypedTexts>("take-typed-texts");

export const takeTypedTextsListener = getWindowRequestListenerInjectableBunch({
  id: "take-typed-texts",
  channel: takeTypedTextsChannel,
  windows: ["application"],
  handler: {
    consumptions: [],
    instantiate: (di) => () => (tabId) => di.inject(textsForTabWindowInjectable)()(tabId),
  },
});
