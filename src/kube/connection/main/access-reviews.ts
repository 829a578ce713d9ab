/*
 * Finds out which resources the user may list, with few questions to the cluster. One review
 * fetches the rules of a namespace, and selectListable decides by them where it can. Single access
 * reviews follow for cluster-wide resources, and for namespaced ones that incomplete rules leave
 * open. Every request carries the signal given at creation.
 */
import { memoize } from "es-toolkit";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import type { ApiResource } from "#kube/discovery/contracts.ts";
import type { FetchJson } from "./fetch-json.ts";

type Rule = {
  readonly verbs: readonly string[];
  readonly apiGroups?: readonly string[];
  readonly resources?: readonly string[];
  readonly resourceNames?: readonly string[];
};

type RulesReview = {
  readonly status: { readonly resourceRules: readonly Rule[] | null; readonly incomplete: boolean };
};

type AccessReview = { readonly status: { readonly allowed: boolean } };

const apiVersion = "authorization.k8s.io/v1";

const holds = (list: readonly string[] | undefined, name: string) =>
  list?.some((each) => each === "*" || each === name);

/**
 * A rule with resourceNames covers single objects, not the collection. Verbs ["*"], group "apps"
 * and resource "deployments" let the user list deployments, but not once resourceNames holds
 * "web".
 */
const letsList =
  ({ group, resource }: ApiResource) =>
  ({ verbs, apiGroups, resources, resourceNames }: Rule) =>
    holds(verbs, "list") &&
    holds(apiGroups, group) &&
    holds(resources, resource) &&
    !resourceNames?.length;

/** Asks a cluster what the user may do. */
export const createAccessReviews = (fetchJson: FetchJson, signal: AbortSignal) => {
  // The path is the kind in lower case with an "s": SelfSubjectRulesReview is posted to
  // selfsubjectrulesreviews.
  const review = (kind: string, spec: object) =>
    fetchJson(`/apis/${apiVersion}/${kind.toLowerCase()}s`, { signal }, { apiVersion, kind, spec });

  const isAllowed = async (resourceAttributes: {
    readonly verb: string;
    readonly group: string;
    readonly resource: string;
    readonly namespace?: string;
  }) => {
    const answer = await review("SelfSubjectAccessReview", { resourceAttributes });

    return (answer as AccessReview).status.allowed;
  };

  // Only questions from selectListable take turns, 20 at once; callers of isAllowed itself go
  // straight through.
  const isAllowedInTurn = withConcurrencyLimit(20)(isAllowed);

  // Remembers the promise by the resource object itself, so an equal but new object is asked about
  // again.
  const mayListAnywhere = memoize(({ group, resource }: ApiResource) =>
    isAllowedInTurn({ verb: "list", group, resource }),
  );

  return {
    isAllowed,

    /** What of the resources the user may list in a namespace, or in all of the cluster. */
    selectListable: async (
      resources: readonly ApiResource[],
      namespace: string,
    ): Promise<readonly ApiResource[]> => {
      const answer = await review("SelfSubjectRulesReview", { namespace });
      const { resourceRules, incomplete } = (answer as RulesReview).status;

      const answers = await Promise.all(
        resources.map(async (served) => {
          const isNamed = resourceRules?.some(letsList(served)) ?? false;
          const { group, resource, isNamespaced } = served;

          // Some clusters decide elsewhere, and can't tell all their rules.
          if (isNamespaced) {
            // The await is needed: a bare promise is truthy, and the namespace would never be
            // asked about.
            return (
              isNamed ||
              (incomplete &&
                ((await mayListAnywhere(served)) ||
                  isAllowedInTurn({ verb: "list", group, resource, namespace })))
            );
          }

          // Rules of a namespace may name it, too, but don't reach so far.
          return (isNamed || incomplete) && mayListAnywhere(served);
        }),
      );

      // Promise.all keeps the order of its input, so each index still belongs to its resource.
      return resources.filter((_, index) => answers[index]);
    },
  };
};
