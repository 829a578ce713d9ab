import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { isVisible, toIdentifiable } from "#core/utilities/contributions/contributions.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import type { Alias } from "../alias.ts";
import { useDi } from "./use-inject.ts";

/**
 * The contributions that are registered on a token and visible now, in its order and each with its `id`. The
 * component has to be an `observer`.
 */
export const useContributions = <F extends (...parameters: never) => object>(
  token: Alias<F>,
  ...parameters: Parameters<F>
): readonly (ReturnType<F> & { readonly id: string })[] =>
  useDi()
    .inject(computedInjectManyWithMetaInjectionToken)(token, ...parameters)
    .get()
    .filter(({ instance }) => isVisible(instance))
    .map((contribution) => toIdentifiable(contribution) as ReturnType<F> & { readonly id: string })
    .toSorted(byOrderNumber);
