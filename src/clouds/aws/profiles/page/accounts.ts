import { computed } from "mobx";
import { awsEksCloud, getCloudAccountsInjectableBunch } from "#clouds/accounts/contracts.ts";
import { type AwsProfile, awsEksProfilesChannel } from "#clouds/aws/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { askToRemoveAwsProfileInjectable } from "./changing.ts";
import { openAddAwsProfileDialogInjectionToken } from "./contracts.ts";

const noProfiles: readonly AwsProfile[] = [];

/** Each profile is an account for screens that know no cloud by itself. */
export const awsCloudAccounts = getCloudAccountsInjectableBunch({
  cloud: awsEksCloud,
  accounts: {
    consumptions: [followComputedChannelInjectionToken],
    instantiate: (di) => () => {
      const profiles = di.inject(followComputedChannelInjectionToken)()({
        channel: awsEksProfilesChannel,
        pendingValue: noProfiles,
      })();

      return computed(() => profiles.get().map(({ name }) => ({ id: name, name })));
    },
  },
  add: {
    consumptions: [openAddAwsProfileDialogInjectionToken],
    instantiate: (di) => () => di.inject(openAddAwsProfileDialogInjectionToken)(),
  },
  remove: {
    instantiate: (di) => () => {
      const askToRemove = di.inject(askToRemoveAwsProfileInjectable)();

      return (account, uiOrigin) => void askToRemove(account, uiOrigin);
    },
  },
});
