import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import type { Injectable2, ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import {
  getTabKindId,
  type KeptTab,
  type OpenTab,
  type OpenTabOptions,
  type TabHostKind,
  type TabProps,
  tabReopeningInjectionToken,
} from "../contracts.ts";

export type Reopening<Input, Consumptions extends readonly AnyToken[]> = {
  /** Of what `describe` gives: 0 unless given. Raise it when that changes its form. */
  readonly version?: number;
  /** What to open such a tab with again, as plain data. Nothing for a tab that can't be opened afresh. */
  readonly describe: Instantiable<
    () => (tab: TabProps) => Promise<Input | undefined>,
    Consumptions
  >;
  /** Brings what an older version described into the current form. Nothing when it can't. */
  readonly upgrade?: (input: unknown, version: number) => Input | undefined;
};

/** Keeps what tabs of a kind were opened with, and opens such tabs again. */
export const getReopeningInjectableBunch = <Input>(
  host: TabHostKind,
  kind: string,
  { version: currentVersion = 0, describe, upgrade }: Reopening<Input, readonly AnyToken[]>,
  openTab: Injectable2<() => OpenTab<Input>>,
  getScopeIds: (scope: { readonly scopeIds: ScopeIds }) => ScopeIds,
) => {
  const suffix = `${host}-${kind}`;
  const describeInjectable = getInjectableForInstantiable(
    `tab-describe-for-reopening-${suffix}`,
    describe,
  );

  const read = ({ version, input }: KeptTab): Input | undefined => {
    if (version === currentVersion) {
      return input as Input;
    }

    return version < currentVersion ? upgrade?.(input, version) : undefined;
  };

  return getInjectableBunch({
    _private: getInjectableBunch({ describe: describeInjectable }),
    reopening: getInjectable2({
      id: `tab-reopening-${suffix}`,
      injectionToken: (scope) =>
        tabReopeningInjectionToken.for(host).for(getTabKindId(kind, getScopeIds(scope))),
      consumptions: [getRandomIdInjectionToken],
      instantiate: (di) => () => ({
        describe: async (tab) => {
          const input = await di.inject(describeInjectable)()(tab);

          return input === undefined ? undefined : { version: currentVersion, input };
        },

        canOpen: (kept) => read(kept) !== undefined,

        open: async (kept, tabHostId) => {
          const input = read(kept);

          if (input === undefined) {
            return undefined;
          }

          // The tab that was described may still be open.
          const tabId = di.inject(getRandomIdInjectionToken)()();
          await di.inject(openTab)()({
            tabHostId,
            tabId,
            input,
          } as unknown as OpenTabOptions<Input>);

          return { tabHostId, kind: getTabKindId(kind, getScopeIds(di)), tabId };
        },
      }),
    }),
  });
};
