import { computed, type IComputedValue } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import type { OpeningOptions, SubWindow } from "#shell/sub-windows/contracts.ts";
import {
  getSubWindowKindId,
  openSubWindowInjectionToken,
  type SubWindowKind,
} from "../contracts.ts";
import { getReachingInjectableBunch } from "../reaching.ts";

// Windows that show a place of the application, such as a cluster's pods, in place of content of their own.
// The application opens them as windows of a kind of its own, and knows which shows what.

/** A place that the user can navigate to. */
export type Place = { readonly kind: string; readonly params: unknown };

/** Shows a place in a window, which whoever asks reaches by this name. Resolves once the place shows. */
export const openPlaceInSubWindowInjectionToken = getInjectionToken2<
  () => (window: SubWindow, place: Place, options: OpeningOptions) => Promise<void>
>({ id: "open-place-in-sub-window", cardinality: "zero-or-one" })();

// Nobody registers these where places never open in windows of their own.

export const canOpenPlacesInSubWindowsInjectionToken = getInjectionToken2<
  () => () => Promise<boolean>
>({ id: "can-open-places-in-sub-windows", cardinality: "zero-or-one" })();

export const canOpenPlacesInSubWindowsReactiveInjectionToken = getInjectionToken2<
  () => IComputedValue<boolean>
>({ id: "can-open-places-in-sub-windows-reactive", cardinality: "zero-or-one" })();

/** The application's own window that shows the place opened under a name. */
export const subWindowShowingPlaceInjectionToken = getInjectionToken2<
  () => (window: SubWindow) => Promise<IComputedValue<SubWindow | undefined>>
>({ id: "sub-window-showing-place", cardinality: "zero-or-one" })();

export class PlaceSubWindowUnavailableError extends Error {
  override readonly name = "PlaceSubWindowUnavailableError";

  constructor() {
    super("Places cannot be opened in windows of their own here.");
  }
}

/** Also for an error that has come from another window. */
export const isPlaceSubWindowUnavailableError = (error: unknown): boolean =>
  isErrorObject(error) && error.name === "PlaceSubWindowUnavailableError";

/**
 * Registers a kind whose windows show places. The parameters that they open with are the place:
 *
 *     export const podsWindowKind = getSubWindowKind<Place>()("pods");
 *     export const podsWindowInjectableBunch = getPlaceSubWindowKindInjectableBunch({ kind: podsWindowKind });
 */
export const getPlaceSubWindowKindInjectableBunch = ({
  kind,
}: {
  readonly kind: SubWindowKind<Place>;
}) => {
  const showing = getInjectable2({
    id: `place-sub-window-showing-${kind}`,
    consumptions: [subWindowShowingPlaceInjectionToken],
    instantiate: (di) => async (id: string) => {
      const find = di.injectMaybe(subWindowShowingPlaceInjectionToken)();

      return find
        ? find({ kind: getSubWindowKindId(kind, di.scopeIds), id })
        : computed(() => undefined);
    },
  });

  return getInjectableBunch({
    _private: getInjectableBunch({ showing }),
    ...getReachingInjectableBunch(kind, showing),
    openSubWindow: getInjectable2({
      id: `open-sub-window-${kind}`,
      injectionToken: ({ scopeIds }) => openSubWindowInjectionToken.for(kind).for(scopeIds),
      consumptions: [openPlaceInSubWindowInjectionToken],
      instantiate:
        (di) =>
        () =>
        async ({ id, params: place, ...options }) => {
          const open = di.injectMaybe(openPlaceInSubWindowInjectionToken)();

          if (!open) {
            throw new PlaceSubWindowUnavailableError();
          }

          await open({ kind: getSubWindowKindId(kind, di.scopeIds), id }, place, options);
        },
    }),
  });
};
