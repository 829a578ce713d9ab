import { manualEksRegionsInjectionToken } from "#clouds/aws/contracts.ts";
import { getAwsClientOptionsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";

/** The regions that are turned on for a profile's account, or those that the user has chosen for it. */
export const listRegionsOfAwsProfileInjectable = make("list-regions-of-aws-profile", (di) =>
  withTryForFormalError(
    async (profileName: string): Promise<readonly string[]> => {
      const chosen = (await di.inject(manualEksRegionsInjectionToken)).get(profileName);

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
      const regions = await Array.fromAsync(pages, ({ Regions = [] }) =>
        Regions.map(({ RegionName = "" }) => RegionName),
      );

      return regions.flat();
    },
    (error) => error as Error,
  ),
);
