/** A question that the user can ask his AI tool about objects that he has selected. */
export type AiAction = {
  /**
   * Goes into the ids of the injectables and of the menu entries, so it must differ between the
   * actions of one kind: "analyze-logs" becomes "ask-orvex-analyze-logs" in an object's menu.
   */
  readonly id: string;
  /**
   * The text of the menu items. The toolbar button of a list does not show it, because its label
   * is "Ask AI" whichever action a click on it runs.
   */
  readonly label: string;
  /**
   * Ranks the action among the others of the same kind. In a list the rank does more than sort:
   * the action that comes first is the one that a click on the toolbar button itself runs.
   */
  readonly orderNumber: number;
  /** The user's question, about so many objects. */
  readonly getMessage: (count: number) => string;
  /** How the tool is to go about it. */
  readonly getInstruction: (count: number) => string;
};

/**
 * Fixes the wording first and takes the count later. Nothing is put between the parts, so the
 * first must end with a space and the last begin with one: "Summarize these ", 3 and " resources"
 * give "Summarize these 3 resources". Only exactly 1 takes the singular text; 0 would read
 * "Summarize these 0 resources".
 */
const getMessages =
  (one: string, beforeCount: string, afterCount: string) =>
  (count: number): string =>
    count === 1 ? one : `${beforeCount}${count}${afterCount}`;

/**
 * Puts the opening on a line of its own and each further line below it as an indented bullet: "Do
 * this." with ["First", "Second"] gives three lines, the last being "  - Second". Without lines,
 * only the opening is left, with no line break after it.
 */
const toInstruction = (opening: string, lines: readonly string[]) =>
  [opening, ...lines.map((line) => `  - ${line}`)].join("\n");

/**
 * Leaves the number out, as getContext names the objects one by one above the instruction. Any
 * count but 1, so 0 too, gives the plural.
 */
const nameSelection = (count: number) => (count === 1 ? "this resource" : "these resources");

/**
 * Like the other analyses, it reaches users through analysisActions below; declaring an action
 * here does not offer it anywhere yet. For 2 objects the message reads "Analyze the recent
 * Kubernetes events for these 2 resources".
 */
const analyzeEvents: AiAction = {
  id: "analyze-events",
  label: "Analyze events",
  orderNumber: 20,
  getMessage: getMessages(
    "Analyze the recent Kubernetes events for this resource",
    "Analyze the recent Kubernetes events for these ",
    " resources",
  ),
  // The count changes only the opening sentence; the bullets are the same for one object and for
  // many.
  getInstruction: (count) =>
    toInstruction(
      `Analyze the recent Kubernetes events for ${nameSelection(count)}, focusing on patterns, meaning, and impact rather than just listing raw events.`,
      [
        "Tell the story: what the events reveal about workload reliability, cluster stability or configuration health.",
        "Group and interpret the events by type, severity and frequency. Highlight recurring or correlated issues.",
        "Assess whether they are normal or transient, or point to a real risk, and explain why.",
        "If problems are present, hypothesize likely root causes and where they originate, such as scheduling, resource exhaustion, misconfigurations or dependency failures.",
        "Consider cascading effects: on workloads, services, networking or storage.",
        'Provide concrete next actions or remediation steps, tailored to the patterns observed and not just "check logs".',
        "Indicate your confidence level (high/medium/low), and call out gaps in the event data that limit certainty.",
      ],
    ),
};

const analyzeMetrics: AiAction = {
  id: "analyze-metrics",
  label: "Analyze metrics",
  orderNumber: 30,
  getMessage: getMessages(
    "Analyze the recent metrics for this resource",
    "Analyze the recent metrics for these ",
    " resources",
  ),
  // Asks for next actions as well as findings, so the answer is meant to be of use without a
  // second question.
  getInstruction: (count) =>
    toInstruction(
      `Analyze the recent metrics for ${nameSelection(count)}, focusing on patterns, meaning, and impact rather than just restating raw numbers.`,
      [
        "Tell the story: what the metrics reveal about workload health, performance and reliability.",
        "Identify anomalies, regressions or saturation risks across CPU, memory, restarts, network and storage.",
        "Assess whether they are normal or transient, or point to a real risk, and explain why.",
        "If problems are present, hypothesize likely root causes, such as memory leaks, traffic spikes, node resource pressure or misconfigured requests/limits.",
        "Consider cascading effects: on dependent workloads, services or cluster stability.",
        "Provide concrete next actions or remediation steps, such as to adjust limits, scale replicas, optimize queries or investigate node-level contention.",
        "Indicate your confidence level (high/medium/low), and call out gaps in the metrics data that limit certainty.",
      ],
    ),
};

const analyzeLogs: AiAction = {
  id: "analyze-logs",
  label: "Analyze logs",
  orderNumber: 40,
  getMessage: getMessages(
    "Analyze the recent logs for this resource",
    "Analyze the recent logs for these ",
    " resources",
  ),
  // The instruction holds no log lines. It only tells the tool what to look for in them.
  getInstruction: (count) =>
    toInstruction(
      `Analyze the recent logs for ${nameSelection(count)}, focusing on patterns, meaning, and impact rather than just echoing raw log lines.`,
      [
        "Tell the story: what the logs reveal about workload reliability, application behavior and cluster stability.",
        "Identify and group errors, warnings and recurring patterns. Highlight unusual spikes or critical signatures.",
        "Assess whether they are normal or transient, or point to a real risk, and explain why.",
        "If problems are present, hypothesize likely root causes, such as code errors, failed dependencies, misconfigurations or resource exhaustion.",
        "Consider cascading effects: on related workloads, services and user-facing traffic or cluster health.",
        "Provide concrete next actions or remediation steps, such as to adjust config, scale resources, fix an application bug or validate a dependency.",
        "Indicate your confidence level (high/medium/low), and call out gaps in the log coverage that limit certainty.",
      ],
    ),
};

/**
 * Counts "items" where the others count "resources", since "resources" here already means the
 * related ones: 3 gives "Analyze the related resources for these 3 items".
 */
const analyzeRelatedResources: AiAction = {
  id: "analyze-related-resources",
  label: "Analyze related resources",
  orderNumber: 50,
  getMessage: getMessages(
    "Analyze the related resources",
    "Analyze the related resources for these ",
    " items",
  ),
  // Here the opening is fixed and the count shows in the first bullet instead, which ends in "the
  // resource" for 1 and in "each resource" otherwise.
  getInstruction: (count) =>
    toInstruction(
      "Analyze the related resources, focusing on relationships, meaning, and impact rather than just listing dependencies.",
      [
        `Tell the story: how related resources (owners, sibling pods, services, endpoints, ingresses, PVCs, configmaps, secrets, node assignments) contribute to or affect workload health for ${count === 1 ? "the resource" : "each resource"}.`,
        "Identify broken references, missing dependencies or unhealthy related components.",
        "Assess whether the dependency graph supports stable operation, and explain why.",
        "If problems are present, hypothesize likely root causes, such as a misconfigured service selector, a PVC that is not bound, a missing secret or an unhealthy node.",
        "Consider cascading effects: on application availability, traffic routing, data persistence or cluster stability.",
        "Provide concrete next actions or remediation steps that address the detected issues.",
        "Indicate your confidence level (high/medium/low), and call out missing relationship data that limits certainty.",
      ],
    ),
};

/**
 * getAnalysisBunch registers each of these twice for a kind, once for its list and once for the
 * menu of a single object. An action added here thus appears for all kinds attached that way. The
 * summary is not among them, so those kinds do not get it from there.
 */
export const analysisActions = [
  analyzeEvents,
  analyzeMetrics,
  analyzeLogs,
  analyzeRelatedResources,
] as const;

/**
 * Exported on its own because it is attached to kinds by getSummaryBunch, without the analyses.
 */
export const summarize: AiAction = {
  id: "summarize",
  label: "Summarize",
  orderNumber: 10,
  getMessage: getMessages("Summarize this resource", "Summarize these ", " resources"),
  getInstruction: (count) =>
    toInstruction(
      `Summarize ${nameSelection(count)}, focusing on purpose, condition and impact rather than just restating fields.`,
      [
        "Tell what it is for, and what depends on it.",
        "Tell its condition, and what is unusual or risky about how it is configured.",
        "Provide concrete next actions where something is wrong.",
      ],
    ),
};

/**
 * The few fields that getContext reads. Any object that has them will do, so this module needs no
 * import of the Kubernetes classes.
 */
type Selected = {
  readonly kind: string;
  /**
   * Stands in brackets after the kind, which tells apart kinds of the same name from different API
   * groups.
   */
  readonly apiVersion: string;
  /**
   * Objects that belong to the whole cluster have no namespace, and the line then ends after the
   * name. A Pod "web" in "shop" gives "- Pod (v1) `web` in the namespace `shop`", and a Node "n1"
   * gives "- Node (v1) `n1`". An empty namespace is left out like an absent one.
   */
  readonly metadata: { readonly name: string; readonly namespace?: string | undefined };
};

/** Tells a tool which objects the user means, and how it is to go about them. */
export const getContext = (action: AiAction, objects: readonly Selected[]): string =>
  [
    "## What the user asks about",
    "",
    "He has selected in Ostrel:",
    "",
    ...objects.map(
      ({ kind, apiVersion, metadata: { name, namespace } }) =>
        `- ${kind} (${apiVersion}) \`${name}\`${namespace ? ` in the namespace \`${namespace}\`` : ""}`,
    ),
    "",
    action.getInstruction(objects.length),
  ].join("\n");
