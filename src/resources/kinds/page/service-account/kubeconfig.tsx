/*
 * Adds a menu item to service accounts that builds a kubeconfig for the account and shows it in a
 * modal. The item calls an opener bound to the cluster, which fetches the secrets of the account's
 * namespace and the address of the API server, then turns them into YAML. Failures on the way,
 * whether thrown or held in a result, end in one error notification.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { watchWhetherUserWaits } from "#core/utilities/page/is-user-waiting.ts";
import { base64 } from "#core/utilities/parsers/base64.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { clusterRecordInjectionToken } from "#kube/clusters/records/contracts.ts";
import { type Secret, secretApiInjectionToken } from "#kube/kinds/secret/secret.ts";
import {
  isServiceAccount,
  type ServiceAccount,
} from "#kube/kinds/service-account/service-account.ts";
import { getClusterApiUrlInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { InsertDriveFileIcon } from "#ui/components/icons/named-icons.tsx";
import { P } from "#ui/elements/elements.ts";
import { openKubeconfigModalInjectable } from "./kubeconfig-modal.tsx";

type Access = {
  readonly server: string;
  readonly contextName: string;
  readonly account: ServiceAccount;
  /**
   * Provides both the certificate of the cluster's authority and the token.
   */
  readonly secret: Secret;
};

/** Lets programs act as the service account. */
const createKubeconfig = ({ server, contextName, account, secret }: Access) => {
  const user = account.getName();
  // With the context "prod" and the account "ci" this is "prod-ci". The cluster entry stays "prod"
  // and the user "ci", and the context refers to both by these names, so they must match.
  const context = `${contextName}-${user}`;
  // Data in a secret is Base64. A kubeconfig wants the token as plain text, so it is decoded
  // below, but it wants the authority's certificate in Base64, so that is passed on as it is.
  const token = secret.getToken();

  return {
    apiVersion: "v1",
    kind: "Config",
    clusters: [
      {
        name: contextName,
        cluster: { server, "certificate-authority-data": secret.data?.["ca.crt"] },
      },
    ],
    users: [{ name: user, user: { token: token && base64.decode(token) } }],
    contexts: [
      { name: context, context: { user, cluster: contextName, namespace: account.getNs() } },
    ],
    "current-context": context,
  };
};

export const openKubeConfigDialogForServiceAccountInjectable = getInjectable({
  id: "open-kube-config-dialog-for-service-account",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const secretApi = di.inject(secretApiInjectionToken, clusterId);
    const cluster = di.inject(clusterRecordInjectionToken, clusterId);
    const showError = di.inject(showErrorNotificationInjectionToken);

    // Rejects if anything needed is missing, which the caller turns into a message.
    const getConfig = async (account: ServiceAccount) => {
      const getApiUrl = await di.inject(getClusterApiUrlInjectionToken, clusterId);
      // Neither request depends on the other, so they run together. The address arrives as a
      // result and is unwrapped further down.
      const [secrets, server] = await Promise.all([
        secretApi.list({ namespace: account.getNs() ?? "" }),
        getApiUrl(),
      ]);
      // Kubernetes marks a token secret with the name of its account in this annotation. The first
      // match is taken, and an account without such a secret leads to the error below.
      const secret = secrets?.find(
        ({ metadata }) =>
          metadata.annotations?.["kubernetes.io/service-account.name"] === account.getName(),
      );

      return unwrapResult(
        yaml.stringify(
          createKubeconfig({
            account,
            secret: expectDefined(secret, "Failed to find Secret for ServiceAccount"),
            server: unwrapResult(server),
            contextName: expectDefined(cluster.get(), "Missing cluster data").contextName,
          }),
        ),
      );
    };

    return async (account: ServiceAccount) => {
      const name = account.getScopedName();
      // Started before the first wait, so that it covers the whole time of loading.
      const isWaiting = watchWhetherUserWaits();

      try {
        const config = await getConfig(account);

        // Loading can take a while, and a modal should not pop up over something else the user has
        // turned to. Errors are reported regardless.
        if (!isWaiting()) {
          return;
        }

        // The account "ci" in "default" gives "service-account-default-ci.yaml".
        const fileName = `service-account-${account.getNs()}-${account.getName()}.yaml`;
        // Awaited so that a failure to open is caught here as well.
        await di.inject(openKubeconfigModalInjectable)({ config, name, fileName });
      } catch (error) {
        showError(
          <>
            <P>
              Failed to open ServiceAccount <b>{name}</b> KubeConfig dialog:
            </P>
            <P>{formatUnknownError(error)}</P>
          </>,
          { clusterId },
        );
      }
    };
  },
});

export const kubeconfigMenuItemInjectable = getInjectable({
  id: "kubeconfig-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const openDialog = di.inject(openKubeConfigDialogForServiceAccountInjectable, clusterId);

    // The function is asked about objects of other kinds too, and the empty list means no item for
    // them.
    return (object) =>
      isServiceAccount(object)
        ? {
            id: "service-account-kube-config",
            kind: "action",
            labelText: "View KubeConfig",
            Icon: InsertDriveFileIcon,
            orderNumber: 60,
            // Loading starts only on the click, not when the menu is built.
            onClick: () => openDialog(object),
          }
        : [];
  },
});
