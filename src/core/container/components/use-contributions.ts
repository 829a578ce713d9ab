import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isVisible, toIdentifiable } from "#core/utilities/contributions/contributions.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import type { Alias } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { useDi } from "./use-inject.ts";
import { useUnmovedItems } from "./use-unmoved-items.ts";

const useAll = <F extends (...parameters: never) => object>(
  token: Alias<F>,
  parameters: Parameters<F>,
) =>
  useDi()
    .inject(computedInjectManyWithMetaInjectionToken)(token, ...parameters)
    .get();

const getVisible = <Item extends object>(all: readonly WithMeta<Item>[]) =>
  all
    .filter(({ instance }) => isVisible(instance))
    .map((contribution) => toIdentifiable(contribution) as Item & { readonly id: string })
    .toSorted(byOrderNumber);

/**
 * The contributions that are registered on a token and visible now, in its order and each with its `id`. The
 * component has to be an `observer`.
 */
export const useContributions = <F extends (...parameters: never) => object>(
  token: Alias<F>,
  ...parameters: Parameters<F>
): readonly (ReturnType<F> & { readonly id: string })[] =>
  getVisible(useAll(token, parameters) as readonly WithMeta<ReturnType<F>>[]);

/** The same for a bar that the user clicks in: none joins it while the pointer is there. As with `useUnmovedItems`. */
export const useUnmovedContributions = <F extends (...parameters: never) => object>(
  token: Alias<F>,
  ...parameters: Parameters<F>
) => {
  const all = useAll(token, parameters) as readonly WithMeta<ReturnType<F>>[];

  return useUnmovedItems(
    getVisible(all),
    all.map(({ meta }) => meta),
  );
};
