/*
 * Keeps a space and its pending invitations up to date for whoever observes them, and answers what
 * the signed-in user may do in a space. Two followers built by followAnswer ask the platform, one
 * for the space and one for the invitations, and ask anew when the minute, the user or the access
 * token changes. A computed value then picks the invitations that belong to the space. As the
 * instances are kept by name, views of the same space share the answers and the requests.
 */
import { computed } from "mobx";
import { hasAccessTokenInjectionToken } from "#account/contracts.ts";
import { canSpaceInjectionToken } from "#account/permissions/contracts.ts";
import {
  getManyInvitationsInjectionToken,
  getSpaceInjectionToken,
} from "#account/platform/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  computedMinuteIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { refreshSpacesChannel } from "#spaces/catalog/contracts.ts";
import {
  type FollowedSpace,
  followedSpaceInjectionToken,
  mayInSpaceInjectionToken,
  type ShownInvitation,
  type ShownSpace,
} from "../contracts.ts";

/**
 * A failed request is tried again after this pause instead of waiting for the next minute.
 */
const pauseAfterFailureMs = 5_000;

/** Whether the platform itself says that there is nothing to see. */
const isRefusal = (error: unknown) => isErrorObject(error) && /NotFound|Forbidden/.test(error.name);

/** A space by its name, up to a minute old. */
export const followedSpaceInjectable = getInjectable({
  id: "followed-space",
  injectionToken: followedSpaceInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, name: string): FollowedSpace => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const setTimer = di.inject(setControlledTimeoutInjectionToken);
    const userId = di.inject(ostrelIdUserIdInjectionToken);
    const hasAccessToken = di.inject(hasAccessTokenInjectionToken);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);
    // With the wrapper a failure comes back as a result whose isOk is false, which followAnswer
    // tests instead of catching errors.
    const getSpace = withTryForResult(di.inject(getSpaceInjectionToken));
    const getInvitations = withTryForResult(di.inject(getManyInvitationsInjectionToken));

    /** Where the platform can't be asked, the latest answer stays, and with it what the user is writing. */
    const followAnswer = <Answer>(ask: () => Promise<Result<Answer>>) => {
      // The user is stored with the answer so that, after somebody else has signed in, a failure
      // doesn't bring up what the former user was shown.
      let latest:
        | { readonly user: string | undefined; readonly answer: Result<Answer> }
        | undefined;
      let lastMinute: number | undefined;
      let underWay: Promise<Result<Answer>> | undefined;

      /** A request takes up to half a minute where there is no way to the platform. The next minute waits for it, too. */
      const askOnce = (now: number) => {
        // The same minute again means that something other than the clock wants an answer, such as
        // a refresh, so a new request starts even if one is under way. If a request from minute 7
        // is still running in minute 8, it is used again; if it has ended, a new one starts.
        if (now === lastMinute || !underWay) {
          const asked = ask().finally(() => {
            // An older request can end after a newer one has started. It must not clear the newer
            // one, or the next minute would ask again without need.
            underWay = underWay === asked ? undefined : underWay;
          });
          underWay = asked;
        }

        // Set after the test, which compares with the minute of the call before.
        lastMinute = now;

        return underWay;
      };

      const followed = asyncComputed({
        getValueFromObservedPromise: async () => {
          // MobX tracks what is read before the first await. The minute, the user and the token
          // are therefore read up here; moved below the await, their changes would no longer lead
          // to a new request.
          const now = minute.get();
          const user = userId.get();

          // Main may not have heard of it yet, and would still answer.
          if (!hasAccessToken.get()) {
            return result.error(new Error("Nobody is signed in to Ostrel ID"));
          }

          const answer = await askOnce(now);

          // A refusal is an answer in its own right and isn't tried again early. Other failures,
          // such as a lost connection, are.
          if (!answer.isOk && !isRefusal(answer.error)) {
            setTimer(followed.invalidate, pauseAfterFailureMs);

            // With an earlier answer for the same user, the failure stays hidden behind it. On a
            // first failure there is nothing to fall back on, and the error itself is given.
            return latest && latest.user === user ? latest.answer : answer;
          }

          // Refusals are stored, too. Once the platform says Forbidden, a later lost connection
          // shows that again and not the space from before.
          latest = { user, answer };

          return answer;
        },
        betweenUpdates: "show-latest-value",
      });

      return followed;
    };
    const space = followAnswer(() => getSpace({ name }) as Promise<Result<ShownSpace>>);
    // This asks for invitations without naming a space; the choice is made below. With a follower
    // of its own, a failure here doesn't hide the space.
    const all = followAnswer(() => getInvitations() as Promise<Result<readonly ShownInvitation[]>>);

    return {
      space: space.value,
      invitations: computed(() => {
        // Invitations name their space by id, whereas this instance knows just the name, so the id
        // has to come from the answer about the space.
        const { id } = unwrapResultOrUndefined(space.value.get()) ?? {};

        // A missing or failed answer counts as an empty list. Invitations that were answered or
        // revoked are left out by their state.
        return (unwrapResultOrUndefined(all.value.get()) ?? []).filter(
          ({ spaceId, state }) => spaceId === id && state === "pending",
        );
      }),
      // Both followers are asked anew even within the same minute, see askOnce. The message to the
      // channel goes out at once and doesn't wait for their answers.
      refresh: () => {
        space.invalidate();
        all.invalidate();
        sendMessage(refreshSpacesChannel);
      },
    };
  },
});

export const mayInSpaceInjectable = provide(mayInSpaceInjectionToken, (di) => {
  const can = di.inject(canSpaceInjectionToken);
  const userId = di.inject(ostrelIdUserIdInjectionToken);

  return (space, action) => {
    const id = userId.get();

    // Missing teams give a no without asking further, since there is nothing to judge by. An empty
    // list of teams is something else and does go on to the check.
    return id !== undefined && space.teams !== undefined && can({ space, userId: id, action });
  };
});
