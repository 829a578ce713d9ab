/*
 * Holds back the answers to requests for a space, so that the test decides when each arrives, and
 * counts the requests. A passing minute must not ask again while the first answer is pending, but
 * refresh() must, and its answer is the one shown in the end.
 */
import { autorun, computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { hasAccessTokenInjectionToken } from "#account/contracts.ts";
import {
  getManyInvitationsInjectionToken,
  getSpaceInjectionToken,
} from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  computedMinuteIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { followedSpaceInjectionToken } from "./contracts.ts";
import { followedSpaceInjectable } from "./page/space.ts";

it("waits for an answer once, though a minute passes, and asks anew for what has changed", async () => {
  const minute = observable.box(0);
  // The resolvers in the order of asking: requests[0] answers the first request.
  const requests: ((space: unknown) => void)[] = [];
  const di = createContainer("window");
  di.register(followedSpaceInjectable);
  substitute(di, computedMinuteIntervalInjectionToken, minute);
  substitute(di, setControlledTimeoutInjectionToken, () => () => {});
  substitute(
    di,
    ostrelIdUserIdInjectionToken,
    computed(() => "anna"),
  );
  substitute(
    di,
    hasAccessTokenInjectionToken,
    computed(() => true),
  );
  substitute(di, sendMessageToChannelInjectionToken, () => {});
  substitute(di, getManyInvitationsInjectionToken, async () => []);
  substitute(
    di,
    getSpaceInjectionToken,
    () => new Promise((resolve) => requests.push(resolve)) as never,
  );
  const { space, refresh } = di.inject(followedSpaceInjectionToken, "shop");
  // Without an observer, mobx would suspend the computed value between reads.
  const stop = autorun(() => space.get());

  runInAction(() => minute.set(1));
  requests[0]?.({ name: "old" });
  await expect.poll(() => space.get()).toMatchObject({ value: { name: "old" } });
  expect(requests).toHaveLength(1);

  runInAction(() => minute.set(2));
  refresh();
  // The second tick asks again, as the first request has been answered, and refresh() asks
  // although that one is pending: 1 + 1 + 1 = 3.
  expect(requests).toHaveLength(3);
  requests[1]?.({ name: "old" });
  requests[2]?.({ name: "new" });
  await expect.poll(() => space.get()).toMatchObject({ value: { name: "new" } });
  stop();
});
