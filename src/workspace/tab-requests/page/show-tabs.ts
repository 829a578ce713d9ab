import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  createTabInjectionToken,
  findTabIdInjectionToken,
  mainViewItemForInjectionToken,
  selectTabByIdInjectionToken,
  tabVisibilityScopeInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { resetTabVisibilityScopeChannel, showTabChannel } from "../contracts.ts";

export const showTabListenerInjectable = getMessageChannelListenerInjectable({
  id: "show-tab",
  channel: showTabChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("show-tab")(async ({ type }) => {
      // Its feature may not be there.
      if (!di.inject(mainViewItemForInjectionToken, type).get()) {
        return;
      }

      const openTabId = (await di.inject(findTabIdInjectionToken, type))(() => true);

      await (openTabId === undefined
        ? (await di.inject(createTabInjectionToken, type))()
        : (await di.inject(selectTabByIdInjectionToken))(openTabId));
    }),
});

export const resetTabVisibilityScopeListenerInjectable = getMessageChannelListenerInjectable({
  id: "reset-tab-visibility-scope",
  channel: resetTabVisibilityScopeChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => () => {
    for (const { reset } of di.injectMany(tabVisibilityScopeInjectionToken)) {
      reset();
    }
  },
});
