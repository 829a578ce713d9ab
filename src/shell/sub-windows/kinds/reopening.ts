import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Injectable2 } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  getSubWindowKindId,
  type KeptSubWindow,
  type OpenSubWindow,
  type ReopeningOptions,
  subWindowReopeningInjectionToken,
} from "./contracts.ts";

export type Reopening<
  Params,
  Described,
  DescribeConsumptions extends readonly AnyToken[],
  ReopenConsumptions extends readonly AnyToken[],
> = {
  /** Of what is kept: 0 unless given. Raise it when that changes its form. */
  readonly version?: number;
  /** Brings what an older version kept into the current form. Nothing when it can't. */
  readonly upgrade?: (described: unknown, version: number) => Described | undefined;
  /** What to keep of a window, as plain data: its parameters unless given. */
  readonly describe?: Instantiable<
    () => (params: Params) => MaybePromise<Described | undefined>,
    DescribeConsumptions
  >;
  /** Opens a window from what was kept, and gives its id. */
  readonly reopen?: Instantiable<
    () => (described: Described, options: ReopeningOptions) => MaybePromise<string | undefined>,
    ReopenConsumptions
  >;
  /** Whether the kind's own `reopen` opens the window where its options say. */
  readonly opensPlaced?: boolean;
};

/** Keeps the windows of a kind, and opens them again. */
export const getReopeningInjectableBunch = <Params, Described>(
  kind: string,
  reopening: Reopening<Params, Described, readonly AnyToken[], readonly AnyToken[]>,
  openSubWindow: Injectable2<() => OpenSubWindow<Params>>,
) => {
  const { version: currentVersion = 0, upgrade } = reopening;

  const ownDescribe =
    reopening.describe &&
    getInjectableForInstantiable(`sub-window-describe-for-reopening-${kind}`, reopening.describe);
  const ownReopen =
    reopening.reopen && getInjectableForInstantiable(`sub-window-reopen-${kind}`, reopening.reopen);

  const read = ({ version, described }: KeptSubWindow): Described | undefined => {
    if (version === currentVersion) {
      return described as Described;
    }

    return version < currentVersion ? upgrade?.(described, version) : undefined;
  };

  return getInjectableBunch({
    _private: getInjectableBunch({ ownDescribe, ownReopen }),
    reopening: getInjectable2({
      id: `sub-window-reopening-${kind}`,
      injectionToken: ({ scopeIds }) =>
        subWindowReopeningInjectionToken.for(getSubWindowKindId(kind, scopeIds)),
      consumptions: [getRandomIdInjectionToken],
      instantiate: (di) => () => ({
        describe: async (params, version = currentVersion) => {
          if (!ownDescribe) {
            return { version, described: params };
          }

          // The kind can't read the parameters of an older version.
          const described =
            version === currentVersion
              ? await di.inject(ownDescribe)()(params as Params)
              : undefined;

          return described === undefined ? undefined : { version, described };
        },

        canReopen: (kept) => read(kept) !== undefined,
        opensPlaced: !ownReopen || reopening.opensPlaced === true,

        reopen: async (kept, options) => {
          const described = read(kept);

          if (described === undefined) {
            return undefined;
          }

          if (ownReopen) {
            return di.inject(ownReopen)()(described, options);
          }

          const { onWindowChosen, ...opening } = options;
          const id = di.inject(getRandomIdInjectionToken)()();
          onWindowChosen(id);
          // Without a `describe` of the kind's own, what was kept are the parameters.
          await di.inject(openSubWindow)()({ ...opening, id, params: described as never });

          return id;
        },
      }),
    }),
  });
};
