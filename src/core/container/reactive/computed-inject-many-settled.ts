import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { getFeature } from "#core/container/features/feature.ts";
import type { Alias, Factory } from "../alias.ts";
import type { WithMeta } from "../di.ts";
import { getInjectable } from "../injectable.ts";
import { getInjectionToken } from "../injection-token.ts";
import { computedInjectManyWithMetaInjectionToken } from "./computed-inject-many.ts";

type Settled<F extends Factory> = Awaited<ReturnType<F>>;

/** As `computedInjectManyWithMeta`, with promises replaced by their values once they are there. */
export const computedInjectManySettledWithMetaInjectionToken = getInjectionToken<
  <F extends Factory>(
    token: Alias<F>,
    ...args: Parameters<F>
  ) => IComputedValue<WithMeta<Settled<F>>[]>
>({ id: "computed-inject-many-settled-with-meta" });

export const computedInjectManySettledInjectionToken = getInjectionToken<
  <F extends Factory>(token: Alias<F>, ...args: Parameters<F>) => IComputedValue<Settled<F>[]>
>({ id: "computed-inject-many-settled" });

const computedInjectManySettledWithMetaInjectable = getInjectable({
  id: "computed-inject-many-settled-with-meta",
  injectionToken: computedInjectManySettledWithMetaInjectionToken,
  instantiate: (di) => {
    const computedInjectManyWithMeta = di.inject(computedInjectManyWithMetaInjectionToken);

    return (token, ...args) => {
      const contributions = computedInjectManyWithMeta(token, ...args);
      const outcomes = observable.map<Promise<unknown>, PromiseSettledResult<unknown>>([], {
        deep: false,
      });
      const followed = new WeakSet<Promise<unknown>>();

      const follow = (promise: Promise<unknown>) => {
        if (followed.has(promise)) {
          return;
        }

        followed.add(promise);
        const record = (outcome: PromiseSettledResult<unknown>) =>
          runInAction(() => outcomes.set(promise, outcome));

        promise.then(
          (value) => record({ status: "fulfilled", value }),
          (reason) => record({ status: "rejected", reason }),
        );
      };

      const getSettled = ({ instance, meta }: WithMeta<unknown>): WithMeta<unknown>[] => {
        if (!(instance instanceof Promise)) {
          return [{ instance, meta }];
        }

        follow(instance);
        const outcome = outcomes.get(instance);

        if (outcome?.status === "rejected") {
          throw outcome.reason;
        }

        return outcome ? [{ instance: outcome.value, meta }] : [];
      };

      return computed(() => contributions.get().flatMap(getSettled)) as never;
    };
  },
});

const computedInjectManySettledInjectable = getInjectable({
  id: "computed-inject-many-settled",
  injectionToken: computedInjectManySettledInjectionToken,
  instantiate: (di) => {
    const computedInjectManySettledWithMeta = di.inject(
      computedInjectManySettledWithMetaInjectionToken,
    );

    return (token, ...args) => {
      const contributions = computedInjectManySettledWithMeta(token, ...args);

      return computed(() => contributions.get().map(({ instance }) => instance));
    };
  },
});

export const computedInjectManySettledFeature = getFeature({
  id: "computed-inject-many-settled",
  register: (di) =>
    di.register(computedInjectManySettledWithMetaInjectable, computedInjectManySettledInjectable),
});
