/*
 * Finds the regions in which to look for a profile's clusters and keeps the answer observable.
 * Regions that the user has chosen come before those that AWS names. A listing first makes sure of
 * the credentials and then writes its outcome to the status of the profile. A good list is kept
 * until one of two revisions changes, while a failure is tried again with the next minute.
 */
import {
  isTokenExpiredErrorInjectionToken,
  manualEksRegionsInjectionToken,
  manualEksRegionsRevisionInjectionToken,
} from "#clouds/aws/contracts.ts";
import { getAwsClientOptionsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { computedMinuteIntervalInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { awsCredentialStatusInjectionToken } from "./contracts.ts";
import { isRefusedByPolicy, ListingError } from "./credential-status.ts";
import { awsDiscoveryRevisionInjectable } from "./revisions.ts";

/** The regions that are turned on for a profile's account, or those that the user has chosen for it. */
export const listRegionsOfAwsProfileInjectable = make("list-regions-of-aws-profile", (di) =>
  withTryForFormalError(
    async (profileName: string): Promise<readonly string[]> => {
      const chosen = (await di.inject(manualEksRegionsInjectionToken)).get(profileName);

      // An empty array is truthy, so an empty choice counts as a choice too and AWS is not asked.
      if (chosen) {
        return chosen;
      }

      const { AccountClient, paginateListRegions } = await import("@aws-sdk/client-account");
      const client = new AccountClient(
        await di.inject(getAwsClientOptionsInjectionToken)(profileName),
      );
      const pages = paginateListRegions(
        { client },
        { RegionOptStatusContains: ["ENABLED", "ENABLED_BY_DEFAULT"] },
      );
      const regions = await Array.fromAsync(pages, ({ Regions }) => {
        // An empty list would say that all clusters are gone.
        if (!Regions) {
          throw new Error("AWS has answered without a list");
        }

        return Regions.map(({ RegionName = "" }) => RegionName);
      });

      // Each page gives its own array: ["a", "b"] and ["c"] become ["a", "b", "c"].
      return regions.flat();
    },
    (error) => error as Error,
  ),
);

type Regions = Result<readonly string[], Error>;

/** The regions of a profile, listed anew when something has changed, and every minute until it succeeds. */
export const regionsOfAwsProfileInjectable = getInjectable({
  id: "regions-of-aws-profile",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, profileName: string) => {
    const minute = di.inject(computedMinuteIntervalInjectionToken);
    const discoveryRevision = di.inject(awsDiscoveryRevisionInjectable);
    const manualRegionsRevision = di.inject(manualEksRegionsRevisionInjectionToken);
    const listRegions = di.inject(listRegionsOfAwsProfileInjectable);
    const status = di.inject(awsCredentialStatusInjectionToken, profileName);
    const isTokenExpired = di.inject(isTokenExpiredErrorInjectionToken);
    // The listing under way, which runs with the same key share.
    let asked: { readonly key: string; readonly regions: Promise<Regions> } | undefined;
    // The last listing that succeeded. A later failure does not clear it.
    let good: { readonly key: string; readonly regions: Regions } | undefined;

    /** The credentials have just proved good. */
    const toProblem = (error: Error) =>
      isRefusedByPolicy(error) || isTokenExpired(error)
        ? error
        : new ListingError(formatUnknownError(error));

    const list = async (key: string): Promise<Regions> => {
      // Comes before the test of isActive, which is false until a first check has ended. A recent
      // check will do.
      await status.refresh({ force: false });

      if (!status.isActive.get()) {
        return result.error(status.regionListError.get() ?? new Error("Inactive credentials"));
      }

      const regions = await listRegions(profileName);
      // Success clears the error of an earlier listing.
      await status.setRegionListError(regions.isOk ? undefined : toProblem(regions.error));

      if (regions.isOk) {
        good = { key, regions };
      }

      return regions;
    };

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        // MobX tracks only what is read before the first await, so all that should start a new run
        // is read here, even where the value is not used.
        minute.get();
        status.isActive.get();
        const key = `${discoveryRevision.get()} ${manualRegionsRevision.get()}`;

        // With the key "3 1" listed well, each new minute ends here without a request. Raising the
        // discovery revision makes it "4 1" and asks again.
        if (good?.key === key) {
          return good.regions;
        }

        if (asked?.key !== key) {
          // Clears the field only if it still holds this listing, since one with a newer key may
          // have taken its place.
          const regions = list(key).finally(() => {
            asked = asked?.regions === regions ? undefined : asked;
          });
          asked = { key, regions };
        }

        const regions = await asked.regions;

        // An older good list is shown rather than a new failure, so an error comes out only while
        // no listing has succeeded.
        return good?.regions ?? regions;
      },
      betweenUpdates: "show-latest-value",
    }).value;
  },
});
