import { reaction } from "mobx";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { environmentVariableAccessInjectionToken } from "#core/platform/contracts.ts";
import { environmentVariablesChannel, shellSyncFailedChannel } from "../contracts.ts";

/** Main learns more of the environment after a window has asked for it. */
export const followEnvironmentVariablesInjectable = getInjectable({
  id: "follow-environment-variables",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const access = di.inject(environmentVariableAccessInjectionToken);
      const variables = di.inject(followComputedChannelInjectionToken)({
        channel: environmentVariablesChannel,
        pendingValue: undefined,
      })();

      reaction(
        () => variables.get(),
        (changed) => changed && access.update(changed),
        { fireImmediately: true },
      );
    },
  }),
});

export const tellShellSyncFailureInjectable = getMessageChannelListenerInjectable({
  id: "tell-failure",
  channel: shellSyncFailedChannel,
  getHandler: (di) => {
    const showError = di.inject(showErrorNotificationInjectionToken);

    return ({ shellPath }) =>
      showError(
        `Your login shell ${shellPath} did not tell its environment. Programs that only it finds may be missing in terminals and for logins to clusters. The logs say more.`,
        { id: "shell-sync-failed" },
      );
  },
});
