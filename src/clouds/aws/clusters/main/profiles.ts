/*
 * Reads the user's AWS files and describes the profiles in them, in two ways: a computed channel
 * follows them while observed, and a request reads the files anew for each answer. Both go through
 * the same description, which adds the expiration from the kept credentials. A reload message only
 * raises the files' revision, which makes the followed reading start again.
 */
import { computed, runInAction } from "mobx";
import {
  type AwsProfile,
  awsEksProfilesChannel,
  listAwsProfilesChannel,
  triggerReloadAwsConfigFileChannel,
} from "#clouds/aws/contracts.ts";
import { awsCredentialsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import {
  type AwsSharedFiles,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { awsFilesRevisionInjectable } from "./revisions.ts";

/**
 * Tells sections of the config file that aren't profiles by their prefix. "sso-session.company" is
 * left out, while a profile called plainly "services" stays, as it has no dot.
 */
const isNoProfile = (name: string) => /^(?:sso-session|services)\./.test(name);

export const describeProfilesInjectable = make("describe-aws-profiles", (di) => {
  // Read inside the returned function, not here, so that a computed caller also follows later
  // changes of the credentials.
  const kept = asReactive(di.inject(awsCredentialsInjectionToken));

  return (files: AwsSharedFiles): readonly AwsProfile[] => {
    const { configFile, credentialsFile } = files;
    // A profile in both files appears once. With work and ops in the config file, and ops and ci
    // in the other, the order is work, ops, ci.
    const names = new Set([
      ...Object.keys(configFile).filter((name) => !isNoProfile(name)),
      ...Object.keys(credentialsFile),
    ]);

    return Array.from(names, (name) => {
      // In milliseconds since the epoch. A missing value and 0 both end up as no expiration.
      const expiration = kept.get()?.get(name)?.expiration;

      return {
        name,
        sso: isSSOProfile(name, files),
        expiration: expiration ? new Date(expiration).toISOString() : undefined,
        ssoAccountId: configFile[name]?.sso_account_id,
      };
    });
  };
});

/** The user's profiles, once his files have been read. They are read again every minute while observed. */
export const awsProfilesInjectable = make("aws-profiles", (di) => {
  const minute = di.inject(computedMinuteIntervalInjectionToken);
  const revision = di.inject(awsFilesRevisionInjectable);
  const describeProfiles = di.inject(describeProfilesInjectable);

  const files = asyncComputed({
    getValueFromObservedPromise: async () => {
      // Both are read before the await, as MobX wouldn't track them after it.
      minute.get();
      revision.get();

      // While they can't be read, nobody knows that a profile is gone.
      return unwrapResultOrUndefined(await di.inject(loadAwsSharedConfigFilesInjectionToken)());
    },
    betweenUpdates: "show-latest-value",
  });

  // Describing happens here and not in the reading, so renewed credentials change the expiration
  // without reading the files again. It stays undefined until the files have been read, which is
  // different from an empty list.
  return computed(() => {
    const latest = files.value.get();

    return latest && describeProfiles(latest);
  });
});

export const awsEksProfilesObserver = getComputedChannelObserverInjectable(
  awsEksProfilesChannel,
  (di) => {
    const profiles = di.inject(awsProfilesInjectable);

    // Observers of the channel can't tell unread files from a user without profiles: both give an
    // empty list.
    return computed(() => profiles.get() ?? []);
  },
);

export const listProfilesAnswer = getRequestChannelListenerInjectable({
  channel: listAwsProfilesChannel,
  // A failed reading reaches the caller as an error, unlike in the followed list.
  getHandler: (di) => async () =>
    result.map(
      await di.inject(loadAwsSharedConfigFilesInjectionToken)(),
      di.inject(describeProfilesInjectable),
    ),
});

export const triggerReloadAwsConfigFileChannelListener = getMessageChannelListenerInjectable({
  id: "trigger-reload-aws-config-file-channel-listener",
  channel: triggerReloadAwsConfigFileChannel,
  getHandler: (di) => () => {
    const revision = di.inject(awsFilesRevisionInjectable);
    // Counting up makes each message a change. Setting an equal value would notify nobody.
    runInAction(() => revision.set(revision.get() + 1));
  },
});
