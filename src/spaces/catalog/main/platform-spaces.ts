import { observable, runInAction } from "mobx";
import type { Invitation, Space, SpaceCluster } from "#account/platform/contracts.ts";
import { ostrelPlatformClientInjectionToken } from "#account/platform/main/contracts.ts";
import type { FactoryFor } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  computedMinuteIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";

// What the platform tells of spaces. It is asked every minute while somebody looks, and whenever a window wants it.

type PlatformClient = Awaited<ReturnType<FactoryFor<typeof ostrelPlatformClientInjectionToken>>>;

const makeRevision = (id: string) =>
  make(id, () => {
    const revision = observable.box(0);

    return {
      follow: () => void revision.get(),
      bump: () => runInAction(() => revision.set(revision.get() + 1)),
    };
  });

export const spacesRevisionInjectable = makeRevision("spaces-revision");
export const spacesClustersRevisionInjectable = makeRevision("spaces-clusters-revision");

const pauseAfterFailureMs = 5_000;

/** Nothing until the platform has answered once. Where it fails, the latest answer stays, and it is soon asked again. */
const followPlatform = <Answer>(
  di: Di,
  revision: typeof spacesRevisionInjectable,
  what: string,
  ask: (client: PlatformClient) => Promise<Answer>,
) => {
  const minute = di.inject(computedMinuteIntervalInjectionToken);
  const { follow } = di.inject(revision);
  const logWarning = di.inject(logWarningInjectionToken);
  const setTimer = di.inject(setControlledTimeoutInjectionToken);
  let latest: Answer | undefined;

  const answer = asyncComputed({
    getValueFromObservedPromise: async () => {
      minute.get();
      follow();

      try {
        latest = await ask(await di.inject(ostrelPlatformClientInjectionToken));
      } catch (error) {
        logWarning(`[SPACES]: Could not ask for ${what}: ${formatUnknownError(error)}`);
        setTimer(answer.invalidate, pauseAfterFailureMs);
      }

      return latest;
    },
    betweenUpdates: "show-latest-value",
  });

  return answer.value;
};

/** The spaces of a user, by his id, so that nobody sees for a moment what the one before had. */
export const spacesOfUserInjectable = getInjectable({
  id: "spaces-of-user",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, _userId: string) =>
    followPlatform<readonly Space[]>(di, spacesRevisionInjectable, "spaces", ({ space }) =>
      space.getMany(),
    ),
});

/** Invitations that the user has yet to answer. */
export const invitationsOfUserInjectable = getInjectable({
  id: "space-invitations-of-user",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, _userId: string) =>
    followPlatform(di, spacesRevisionInjectable, "invitations", async ({ user }) =>
      ((await user.getInvitations()) as readonly Invitation[]).filter(
        ({ state }) => state === "pending",
      ),
    ),
});

export const clustersOfSpaceInjectable = getInjectable({
  id: "clusters-of-space",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string) =>
    followPlatform<readonly SpaceCluster[]>(
      di,
      spacesClustersRevisionInjectable,
      `the clusters of ${name}`,
      ({ space }) => space.getClusters({ name }),
    ),
});
