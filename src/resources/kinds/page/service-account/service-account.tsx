/*
 * Defines both the list and the details panel of service accounts from one kind bunch. In the
 * panel, the two secret sections share a factory: it reads the secrets of the account's namespace
 * through an index, hands them with the account to a section-specific function, and draws what
 * that returns. The function may return a secret or a bare name, and the row component handles
 * both.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { type Secret, secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import {
  type ServiceAccount,
  serviceAccountKindBunch,
} from "#kube/kinds/service-account/service-account.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import { openCreateServiceAccountDialogInjectionToken } from "#resources/create-dialogs/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { ServiceAccountsSecret } from "./service-accounts-secret.tsx";

/**
 * The secrets column counts the references on the account, whether or not such secrets exist in
 * the cluster.
 */
export const serviceAccountBunch = getKindList(serviceAccountKindBunch, {
  newObject: {
    openDialog: (di, tab) => di.inject(openCreateServiceAccountDialogInjectionToken)(tab),
  },
  columns: [["Secrets", 80, (account) => account.getSecrets().length]],
});

/**
 * One kind is exported under two names, so the table id and the table kind are equal by
 * construction.
 */
export const {
  kind: serviceAccountTableId,
  kind: serviceAccountsTableKind,
  columnInjectionToken: serviceAccountColumnInjectionToken,
  showTabBunch: showServiceAccountsTabBunch,
  showTabInjectionToken: showServiceAccountsTabInjectionToken,
  navigationTargetKind: serviceAccountsNavigationTargetKind,
  navigateToInjectionToken: navigateToServiceAccountsInjectionToken,
} = serviceAccountBunch;

/**
 * Keyed by namespace alone, so both secret sections and different accounts of one namespace ask
 * for the same result and do their own narrowing afterwards.
 */
export const secretsInNamespace = declareIndex({
  id: "secrets-in-namespace",
  names: ["namespace"],
  stores: [secretStoreInjectionToken],
  find: ([secrets], { namespace }) => getItemsByNamespace(secrets, namespace),
});

/**
 * Returns a section whose component calls find with the namespace's secrets and the account. Each
 * call makes its own component type, so call this at module level: calling it during a render
 * would remount the section each time.
 */
const getSecretsSection = (
  title: string,
  orderNumber: number,
  find: (secrets: readonly Secret[], account: ServiceAccount) => readonly (Secret | string)[],
) => ({
  title,
  orderNumber,
  Component: observer(({ object, ...tab }: DetailsProps<ServiceAccount>) => {
    const getSecrets = useInject(secretsInNamespace.forInjectionToken, {
      clusterId: tab.clusterId,
    });
    // Runs on each render of the observer, so a changed secret or account is picked up again
    // without a cache here.
    const secrets = find(getSecrets({ namespace: object.getNs() ?? "" }).get(), object);

    // The title doubles as the empty text: "Tokens" gives "No tokens". Names serve as keys because
    // a plain string has no id, and within one namespace secret names are unique.
    return secrets.length === 0 ? (
      <NoItemsDetailItem>No {title.toLowerCase()}</NoItemsDetailItem>
    ) : (
      secrets.map((secret) => (
        <ServiceAccountsSecret
          key={typeof secret === "string" ? secret : secret.getName()}
          secret={secret}
          {...tab}
        />
      ))
    );
  }),
});

/**
 * Tokens are matched by the annotation on the secret. Mountable secrets go the other way, from the
 * names on the account to the secrets: with "a" and "b" listed and only "a" in the store, the
 * result is the secret "a" followed by the string "b", so an unresolved reference still shows.
 */
export const serviceAccountDetailsInjectable = getKindDetails(serviceAccountKindBunch, {
  rows: [
    [
      "Image Pull Secrets",
      ({ object, ...tab }) =>
        toLines(
          object
            .getImagePullSecrets()
            .map(({ name }) => toLink("v1", "Secret", name, tab, object.getNs())),
        ),
    ],
  ],
  sections: [
    getSecretsSection("Tokens", 10, (secrets, account) =>
      secrets.filter(
        ({ metadata }) =>
          metadata.annotations?.["kubernetes.io/service-account.name"] === account.getName(),
      ),
    ),
    {
      ...getSecretsSection("Mountable Secrets", 20, (secrets, account) =>
        account
          .getSecrets()
          .map(({ name = "" }) => secrets.find((secret) => secret.getName() === name) ?? name),
      ),
      // Hides the section when the account lists no secrets. The Tokens section has no such test
      // and shows its empty text instead.
      isVisible: (account) => account.getSecrets().length > 0,
    },
  ],
});
