/*
 * Reads lists from Azure's management API, and saves organizations in the state. The tenant
 * listing goes through the general one, which asks for a token once, follows the links from page
 * to page and gives back the items together. A failure on a later page throws, so callers get no
 * partial list.
 */
import { runInAction } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { organizationsStateInjectionToken } from "../contracts.ts";
import {
  type AzureTenant,
  getTenantsInjectionToken,
  type ListFromAzure,
  listFromAzureInjectionToken,
  persistOrganizationInjectionToken,
} from "./contracts.ts";

type Page<Item> = { readonly value?: Item[]; readonly nextLink?: string };

export const listFromAzureInjectable = provide(
  listFromAzureInjectionToken,
  (di): ListFromAzure =>
    async <Item>(...[credential, cloud, path]: Parameters<ListFromAzure>) => {
      const accessToken = await credential.getToken(cloud.managementScope);
      const items: Item[] = [];
      // Only the first address is put together from the endpoint and the path. Azure's nextLink is
      // a full address, query included, and is used as it is.
      let address: string | undefined = `${cloud.managementEndpoint}${path}`;

      while (address) {
        const answer = unwrapResult(
          await di.inject(fetchInjectionToken)(address, {
            headers: { authorization: `Bearer ${accessToken?.token}` },
          }),
        );
        const page = unwrapResult(await answer.json()) as Page<Item>;

        // A proxy may answer in its place. An empty list would say that everything is gone.
        if (!Array.isArray(page?.value)) {
          throw new Error("Azure has answered without a list");
        }

        items.push(...page.value);
        // The last page has no nextLink, which ends the loop.
        address = page.nextLink;
      }

      return items;
    },
);

export const getTenantsInjectable = provide(
  getTenantsInjectionToken,
  (di) => async (credential, cloud) => ({
    value: await di.inject(listFromAzureInjectionToken)<AzureTenant>(
      credential,
      cloud,
      "/tenants?api-version=2020-01-01",
    ),
  }),
);

export const persistOrganizationInjectable = provide(
  persistOrganizationInjectionToken,
  (di) => async (organization) => {
    // The stored map has to be there before the action starts, as an action covers only what runs
    // synchronously.
    const organizations = await di.inject(organizationsStateInjectionToken);
    runInAction(() => organizations.set(organization.tenantId, organization));
  },
);
