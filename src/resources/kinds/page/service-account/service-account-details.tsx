/*
 * Builds the details panel rows of a service account: the secrets that hold its tokens, its
 * mountable secrets and its image pull secrets. Tokens are found by searching the secret store of
 * the object's cluster, while the other two rows turn names listed on the account itself into
 * links without looking the secrets up.
 */
import { observer } from "mobx-react";
import { Suspense } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import { ServiceAccount } from "#kube/kinds/service-account/service-account.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";

/**
 * The link runs from secret to account: a secret counts when its annotation names the account. The
 * namespace has to match too, since accounts in different namespaces may share a name.
 */
export const tokensOfServiceAccount = declareIndex({
  id: "tokens-of-service-account",
  names: ["serviceAccount", "namespace"],
  stores: [secretStoreInjectionToken],
  // Narrowing to the namespace first means the annotation test runs over that namespace's secrets
  // alone. A secret without annotations yields undefined and drops out.
  find: ([secrets], { serviceAccount, namespace }) =>
    getItemsByNamespace(secrets, namespace).filter(
      ({ metadata }) =>
        metadata.annotations?.["kubernetes.io/service-account.name"] === serviceAccount,
    ),
});

/**
 * Reads the index inside an observer, so the row follows secrets as they come and go.
 */
const Tokens = observer(({ object, ...tab }: DetailsProps) => {
  const getTokens = useInject(tokensOfServiceAccount.forInjectionToken, {
    clusterId: tab.clusterId,
  });
  const tokens = getTokens({
    serviceAccount: object.getName(),
    namespace: object.getNs() ?? "",
  }).get();

  // An empty result is drawn as a dash here, because a component element counts as content even
  // when it renders nothing.
  return tokens.length === 0
    ? "—"
    : tokens.map((secret) => (
        <div key={secret.getId()}>
          <KubeObjectDetailsLink object={secret} {...tab} />
        </div>
      ));
});

/**
 * The Suspense around Tokens has no fallback, so that row's value stays blank while the lookup
 * suspends and the rest of the panel is not held up by it.
 */
export const serviceAccountDetailsInjectable = getKindDetails(ServiceAccount, {
  rows: [
    [
      "Tokens",
      (props) => (
        <Suspense>
          <Tokens {...props} />
        </Suspense>
      ),
    ],
    [
      "Mountable Secrets",
      ({ object, ...tab }) =>
        toLines(
          object.getSecrets().map(({ name }) => toLink("v1", "Secret", name, tab, object.getNs())),
        ),
    ],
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
});
