import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

export const applicationWindowId = "application-window";

/** Names the application window, or a sub-window by its kind and the id that it was opened with. */
export type WindowId = typeof applicationWindowId | { readonly kind: string; readonly id: string };

/** An open window, as main reaches it with messages. */
export type WindowForMessaging = {
  readonly id: WindowId;
  readonly window: {
    readonly send: (message: { readonly channel: string; readonly data: unknown }) => void;
  };
};

/** Open windows, in main. Whoever opens windows contributes a list that follows them. */
export const windowsForMessagingInjectionToken = getInjectionToken2<
  () => IComputedValue<readonly WindowForMessaging[]>
>({ id: "windows-for-messaging", cardinality: "zero-or-many" })();
