/*
 * Finds the provider that tells the costs of a cluster, following the user's preference. Unless
 * the costs are off or the user has given an address, the providers in question are asked all at
 * once, and the first in the order of the list that has data is chosen. Each result also lists all
 * the providers with what became of them, including those that weren't asked.
 */
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { CostProvider } from "./contracts.ts";

type Outcome =
  | { readonly outcome: "available"; readonly handle: string }
  | { readonly outcome: "unavailable" | "not-asked" }
  | { readonly outcome: "failed"; readonly errorMessage: string };

/** A provider of costs, with what was found out of it. */
type CostCandidate = Pick<CostProvider, "id" | "displayName"> & Outcome;

export type CostSource = { readonly provider: CostProvider; readonly handle: string };

export type CostSourceChoice = { readonly candidates: readonly CostCandidate[] } & (
  | { readonly status: "off" | "not-detected" }
  | ({ readonly status: "detected" } & CostSource)
  | { readonly status: "failed"; readonly errorMessage: string }
);

/**
 * Makes an error result of a rejection too, as a single one would otherwise end the Promise.all
 * below for all providers. The await has to stay: without it a rejection would get past the catch.
 */
const detect = async (provider: CostProvider): Promise<Result<string | undefined>> => {
  try {
    return await provider.detect();
  } catch (error) {
    return result.error(error);
  }
};

const toOutcome = (answer: Result<string | undefined>): Outcome => {
  if (!answer.isOk) {
    return { outcome: "failed", errorMessage: formatUnknownError(answer.error) };
  }

  return answer.value === undefined
    ? { outcome: "unavailable" }
    : { outcome: "available", handle: answer.value };
};

/** Finds out who can tell the costs of a cluster. The preference is a provider's id, "auto" or "off". */
export const detectCostSource = async (
  providers: readonly CostProvider[],
  {
    preference,
    addresses,
  }: {
    readonly preference: string;
    /** What the user has told of them, by the ids of the providers. */
    readonly addresses: Readonly<Record<string, string | undefined>>;
  },
): Promise<CostSourceChoice> => {
  const getCandidates = (getOutcome: (provider: CostProvider) => Outcome | undefined) =>
    providers.map(
      (provider): CostCandidate => ({
        id: provider.id,
        displayName: provider.displayName,
        ...(getOutcome(provider) ?? { outcome: "not-asked" }),
      }),
    );

  if (preference === "off") {
    return { status: "off", candidates: getCandidates(() => undefined) };
  }

  // An id that no provider has leaves nobody to ask, which ends as "not-detected".
  const asked = preference === "auto" ? providers : providers.filter(({ id }) => id === preference);
  const chosen = preference === "auto" ? undefined : asked[0];
  const address = chosen?.address && addresses[chosen.id];

  // The address serves as the handle without the provider being asked, so it isn't known yet
  // whether anything answers there. With "auto" nothing is chosen here, and addresses are not
  // considered.
  if (chosen && address) {
    const candidates = getCandidates((provider) =>
      provider === chosen ? { outcome: "available", handle: address } : undefined,
    );

    return { status: "detected", provider: chosen, handle: address, candidates };
  }

  const outcomes = new Map(
    await Promise.all(
      asked.map(async (provider) => [provider, toOutcome(await detect(provider))] as const),
    ),
  );
  const candidates = getCandidates((provider) => outcomes.get(provider));

  // The map keeps the order of the list, whoever answered first. Nothing is sorted here, so the
  // caller has to pass the providers in the order of their precedence.
  for (const [provider, outcome] of outcomes) {
    if (outcome.outcome === "available") {
      return { status: "detected", provider, handle: outcome.handle, candidates };
    }
  }

  // A failure counts only if no provider has data. Of several, the first in the list is told.
  const failure = outcomes.values().find((outcome) => outcome.outcome === "failed");

  return failure
    ? { status: "failed", errorMessage: failure.errorMessage, candidates }
    : { status: "not-detected", candidates };
};
