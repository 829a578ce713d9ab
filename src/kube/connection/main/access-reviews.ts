import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import type { FetchJson } from "./fetch-json.ts";
import type { ServedResource } from "./served-resources.ts";

type Rule = {
  readonly verbs: readonly string[];
  readonly apiGroups?: readonly string[];
  readonly resources?: readonly string[];
  readonly resourceNames?: readonly string[];
};

type RulesReview = {
  readonly status: { readonly resourceRules: readonly Rule[]; readonly incomplete: boolean };
};

type AccessReview = { readonly status: { readonly allowed: boolean } };

const path = "/apis/authorization.k8s.io/v1";

const holds = (list: readonly string[] | undefined, name: string) =>
  list?.some((each) => each === "*" || each === name);

const lets = ({ group, resource }: ServedResource) => {
  return ({ verbs, apiGroups, resources, resourceNames }: Rule) =>
    holds(verbs, "list") &&
    holds(apiGroups, group) &&
    holds(resources, resource) &&
    !resourceNames?.length;
};

/** Asks a cluster what the user may do. */
export const createAccessReviews = (fetchJson: FetchJson, signal: AbortSignal) => {
  const isAllowed = async (resourceAttributes: {
    readonly verb: string;
    readonly group: string;
    readonly resource: string;
    readonly namespace?: string;
  }) => {
    const review = await fetchJson(
      `${path}/selfsubjectaccessreviews`,
      { signal },
      {
        apiVersion: "authorization.k8s.io/v1",
        kind: "SelfSubjectAccessReview",
        spec: { resourceAttributes },
      },
    );

    return (review as AccessReview).status.allowed;
  };

  const isAllowedLimited = withConcurrencyLimit(20)(isAllowed);

  /** What of the resources the user may list in a namespace, or in all of the cluster. */
  const selectListable = async (
    resources: readonly ServedResource[],
    namespace: string,
  ): Promise<readonly ServedResource[]> => {
    const review = await fetchJson(
      `${path}/selfsubjectrulesreviews`,
      { signal },
      {
        apiVersion: "authorization.k8s.io/v1",
        kind: "SelfSubjectRulesReview",
        spec: { namespace },
      },
    );
    const { resourceRules, incomplete } = (review as RulesReview).status;

    const answers = await Promise.all(
      resources.map(async (served) => {
        const { group, resource, isNamespaced } = served;

        return (
          resourceRules.some(lets(served)) ||
          // Some clusters decide elsewhere, and can't tell all their rules.
          (incomplete &&
            isAllowedLimited({
              verb: "list",
              group,
              resource,
              ...(isNamespaced && { namespace }),
            }))
        );
      }),
    );

    return resources.filter((_, index) => answers[index]);
  };

  return { isAllowed, selectListable };
};
