import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import {
  createTabInjectionToken,
  findTabIdInjectionToken,
  kindIdOfOlderTabType,
  mainViewTabHostKind,
  selectTabByIdInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { tabReopeningInjectionToken } from "#workspace/tabs/contracts.ts";

// Going back and forward also leads through the tabs that the user has looked at: all tabs of kinds, and those
// of the older types that are declared here.

type TabTypeInHistory = {
  readonly tabType: string;
  /** There is never more than one tab of the type, so that any will do. */
  readonly singleInstance?: boolean;
};

export const tabTypeInHistoryInjectionToken = getInjectionToken2<() => TabTypeInHistory>({
  id: "tab-type-in-history",
  cardinality: "zero-or-many",
})();

/** `export const welcomeTabInHistory = asTabTypeInHistory({ tabType: "welcome", singleInstance: true });` */
export const asTabTypeInHistory = ({
  tabType,
  singleInstance = false,
  opensAfresh = false,
}: TabTypeInHistory & {
  /** Whether a layout that is opened again has the tab, too. Only for the one tab of a type. */
  readonly opensAfresh?: boolean;
}) => {
  const kind = kindIdOfOlderTabType(tabType);

  return getInjectableBunch({
    type: getInjectable({
      id: `tab-type-in-history-${tabType}`,
      injectionToken: tabTypeInHistoryInjectionToken,
      instantiate: () => ({ tabType, singleInstance }),
    }),
    reopening:
      singleInstance && opensAfresh
        ? getInjectable2({
            id: `tab-type-in-history-reopening-${tabType}`,
            injectionToken: tabReopeningInjectionToken.for(mainViewTabHostKind).for(kind),
            consumptions: [
              createTabInjectionToken,
              findTabIdInjectionToken,
              selectTabByIdInjectionToken,
            ],
            instantiate: (di) => () => ({
              describe: async () => ({ version: 0, input: null }),
              canOpen: ({ version }) => version === 0,
              open: async () => {
                const openTabId = (await di.inject(findTabIdInjectionToken)(tabType))(() => true);

                if (openTabId !== undefined) {
                  await (await di.inject(selectTabByIdInjectionToken)())(openTabId);

                  return { kind, tabId: openTabId };
                }

                return { kind, tabId: await (await di.inject(createTabInjectionToken)(tabType))() };
              },
            }),
          })
        : undefined,
  });
};
