import { observable, runInAction } from "mobx";
import { gkeOauthAuthorizationUrlChannel } from "#clouds/google/contracts.ts";
import type { GkeErrorExplanation } from "#clouds/google/errors/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

type GoogleSignInState = {
  readonly loading: boolean;
  /** Why the last sign-in has failed. */
  readonly error?: string;
  /** What the browser shows, for who has to open it by hand. */
  readonly authorizationUrl?: string;
};

const initial: GoogleSignInState = { loading: false };

/** The sign-in that a dialog of this window has begun. */
export const googleSignInInjectable = make("google-sign-in-of-dialog", () => {
  const state = observable.box(initial, { deep: false });
  const set = (next: GoogleSignInState) => runInAction(() => state.set(next));

  return {
    state,
    reset: () => set(initial),

    /** Gives what the sign-in has led to, if it went well. */
    run: async <Value>(
      request: () => Promise<Result<Value, GkeErrorExplanation>>,
    ): Promise<Result<Value, GkeErrorExplanation>> => {
      set({ loading: true });
      const answer = await request();
      // Cancelling is no failure.
      const error =
        answer.isOk || answer.error.category === "cancelled" ? undefined : answer.error.message;
      set({ loading: false, ...(error && { error }) });

      return answer;
    },
  };
});

export const showGoogleAuthorizationUrl = getMessageChannelListenerInjectable({
  id: "show-google-authorization-url",
  channel: gkeOauthAuthorizationUrlChannel,
  getHandler: (di) => (authorizationUrl) => {
    const { state } = di.inject(googleSignInInjectable);

    if (state.get().loading) {
      runInAction(() => state.set({ loading: true, authorizationUrl }));
    }
  },
});
