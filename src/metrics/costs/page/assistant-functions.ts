/*
 * Offers an assistant four functions on the costs of a cluster: who tells them, what each
 * namespace cost, how that developed, and a briefing in Markdown. All of them go through one
 * finder that checks and connects the cluster before it looks for a source. The three that answer
 * with figures also share a reader, which settles the window, throws when there is no source, and
 * hands source and window to a callback. Failures leave these functions as thrown errors, so the
 * answer types describe success only.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  connectClusterInjectionToken,
  expectKnownClusterInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { type CostAllocation, type CostTrend, type CostWindow, costWindows } from "../contracts.ts";
import { type CostBriefing, toCostBriefing } from "../cost-briefing.ts";
import type { CostSource, CostSourceChoice } from "../detect-cost-source.ts";
import { findCostSourceInjectable } from "./cost-source.ts";

type OfCluster = { readonly clusterId: string };
type OfWindow = OfCluster & { readonly window?: CostWindow };

const clusterInput = "`clusterId` (string): the Ostrel cluster id.";
/**
 * Built from `costWindows`, so the windows the assistant reads about are the same ones that
 * `readCostsInjectable` accepts.
 */
const windowInput = `${clusterInput} \`window\` (optional): ${costWindows.map((each) => `"${each}"`).join(", ")}; "24h" unless given.`;
/**
 * Shared by all four functions. It describes `clusterId` only; `window` is told in words by
 * `windowInput` and checked when the costs are read.
 */
const inputSchema = { required: ["clusterId"], properties: { clusterId: { type: "string" } } };
/**
 * The idle name is written out in this text, so a change of `idleNamespaceName` doesn't reach it
 * by itself.
 */
const figures =
  "Money is in the `currency` of the answer. What is paid for and used by nobody has the name `__idle__`.";

export const findSourceInjectable = make(
  "find-cost-source-for-assistant",
  (di) =>
    async (clusterId: string): Promise<CostSourceChoice> => {
      // Both steps are awaited in this order: if the id is refused here, no connection is
      // attempted, and if connecting fails, no source is looked for.
      await di.inject(expectKnownClusterInjectionToken, clusterId);
      await di.inject(connectClusterInjectionToken, clusterId);

      // The finder is kept by cluster id, but its result isn't: each call reads the preference and
      // the addresses again and detects anew.
      return di.inject(findCostSourceInjectable, clusterId)();
    },
);

/** Asks whoever tells the costs of the cluster. */
export const readCostsInjectable = make("read-costs-for-assistant", (di) => {
  const findSource = di.inject(findSourceInjectable);

  // `read` is called only with an accepted window and a detected source, and its answer is passed
  // on unchanged.
  return async <Answer>(
    { clusterId, window = "24h" }: OfWindow,
    read: (source: CostSource, window: CostWindow) => Promise<Answer>,
  ): Promise<Answer> => {
    // The input comes from outside the type checker, so the type alone proves nothing here. A
    // window left out has already become "24h", but null has not and is refused. Checking first
    // means that a wrong window never causes a connection.
    if (!costWindows.includes(window)) {
      throw new Error(`There are costs of ${costWindows.join(", ")}, and not of "${window}"`);
    }

    const choice = await findSource(clusterId);

    // Past this check the choice is narrowed to a detected one, which is what lets it be passed to
    // `read` as a `CostSource`.
    if (choice.status !== "detected") {
      throw new Error(
        choice.status === "failed"
          ? choice.errorMessage
          : "Nobody tells the costs of this cluster: it has no Prometheus with kube-state-metrics, and no OpenCost",
      );
    }

    return read(choice, window);
  };
});

export const costSourceFunctionKind = getAskAiFunctionKind<
  OfCluster,
  Pick<CostSourceChoice, "status" | "candidates">
>()("cost-source");

export const costSourceFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: costSourceFunctionKind,
  offeredIn: "every-conversation",
  description:
    "Tells whether the costs of a cluster are known, and from whom: a tool in the cluster that measures them, or Ostrel's own estimate from Prometheus. Ask it when the other cost functions fail.",
  inputDescription: clusterInput,
  inputSchema,
  outputDescription:
    '`status`: "detected", "not-detected", "failed" or "off". `candidates`: all that could tell them, each with its `outcome`.',
  invoke: {
    instantiate:
      (di) =>
      () =>
      async ({ clusterId }) => {
        // Doesn't use `readCostsInjectable`, because here "not-detected", "failed" and "off" are
        // answers and not errors. That is what makes it useful after another cost function has
        // thrown.
        const { status, candidates } = await di.inject(findSourceInjectable)()(clusterId);

        // Picked by hand to keep the rest of the choice, such as the provider with its functions
        // and the handle, out of the answer.
        return { status, candidates };
      },
  },
});

export const costAllocationFunctionKind = getAskAiFunctionKind<OfWindow, CostAllocation>()(
  "cost-allocation",
);

export const costAllocationFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: costAllocationFunctionKind,
  offeredIn: "every-conversation",
  description:
    "Tells what each namespace of a cluster has cost, and how much of what it requested it used.",
  inputDescription: windowInput,
  inputSchema,
  outputDescription: `The total and the costs by namespace, the costliest first. ${figures}`,
  invoke: {
    // The provider answers with a `Result`, while this function promises a plain `CostAllocation`,
    // hence the unwrapping.
    instantiate: (di) => () => (input) =>
      di.inject(readCostsInjectable)()(input, async ({ provider, handle }, window) =>
        unwrapResult(await provider.fetchAllocation(handle, window)),
      ),
  },
});

export const costTrendFunctionKind = getAskAiFunctionKind<OfWindow, CostTrend>()("cost-trend");

export const costTrendFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: costTrendFunctionKind,
  offeredIn: "every-conversation",
  description: "Tells how the costs of a cluster have developed, by namespace.",
  inputDescription: windowInput,
  inputSchema,
  outputDescription: `\`buckets\`: for each \`step\` of time when it began, in milliseconds since the epoch, and what each namespace cost in it. ${figures}`,
  invoke: {
    instantiate: (di) => () => (input) =>
      di.inject(readCostsInjectable)()(input, async ({ provider, handle }, window) =>
        unwrapResult(await provider.fetchTrend(handle, window)),
      ),
  },
});

export const costBriefingFunctionKind = getAskAiFunctionKind<OfWindow, CostBriefing>()(
  "cost-briefing",
);

export const costBriefingFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: costBriefingFunctionKind,
  offeredIn: "every-conversation",
  description:
    "Sums up what a cluster costs, and where money could be saved, as a text to begin with.",
  inputDescription: windowInput,
  inputSchema,
  outputDescription: "`text`: the briefing in Markdown.",
  invoke: {
    // The briefing is made from the allocation alone. The dashboard also passes node types when
    // the figures are an estimate, so its text can differ from this one.
    instantiate: (di) => () => (input) =>
      di.inject(readCostsInjectable)()(input, async ({ provider, handle }, window) =>
        toCostBriefing({
          allocation: unwrapResult(await provider.fetchAllocation(handle, window)),
          provider,
        }),
      ),
  },
});
