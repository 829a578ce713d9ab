/*
 * Turns one step of a canary rollout into a short text. The kinds of step are tried one after
 * another and the first that is set decides, with the step's own keys as the last resort.
 */
import type { CanaryStep } from "#kube/kinds/argo/rollout.ts";

/**
 * Missing and empty names are left out, and a missing list gives an empty text, for which
 * `withNames` adds nothing.
 */
const join = (names: readonly (string | undefined)[] = []) => names.filter(Boolean).join(", ");

const withNames = (text: string, names: string) => (names ? `${text} ${names}` : text);

/**
 * Matching the traffic wins over the numbers. Replicas are compared with undefined, so 0 still
 * reads "Scale the canary to 0 replicas".
 */
const describeScale = ({
  replicas,
  weight,
  matchTrafficWeight,
}: NonNullable<CanaryStep["setCanaryScale"]>) => {
  if (matchTrafficWeight) {
    return "Scale the canary to its share of the traffic";
  }

  return replicas === undefined
    ? `Scale the canary to ${weight}% of the replicas`
    : `Scale the canary to ${replicas} replicas`;
};

/**
 * A bare number is in seconds: 30 and "30" both give "Pause for 30s", while "5m" stays "Pause for
 * 5m".
 */
const describePause = (duration: string | number | undefined) => {
  const isNumber = typeof duration === "number" || /^\d+$/.test(duration ?? "");

  return duration === undefined
    ? "Pause until promoted"
    : `Pause for ${duration}${isNumber ? "s" : ""}`;
};

/** A step of a canary in words: "Set weight to 20%" */
export const describeStep = (step: CanaryStep): string => {
  const { setWeight, pause, setCanaryScale, analysis, experiment, setHeaderRoute } = step;

  // Compared with undefined, because a weight of 0 is a real step.
  if (setWeight !== undefined) {
    return `Set weight to ${setWeight}%`;
  }

  // An empty `pause` object passes this check too and gives "Pause until promoted".
  if (pause) {
    return describePause(pause.duration);
  }

  if (setCanaryScale) {
    return describeScale(setCanaryScale);
  }

  if (analysis) {
    return withNames("Analysis", join(analysis.templates?.map(({ templateName }) => templateName)));
  }

  if (experiment) {
    return withNames("Experiment", join(experiment.templates?.map(({ name }) => name)));
  }

  if (setHeaderRoute) {
    return withNames("Route by header", setHeaderRoute.name ?? "");
  }

  if (step.setMirrorRoute) {
    return withNames("Mirror traffic", step.setMirrorRoute.name ?? "");
  }

  return step.plugin ? withNames("Plugin", step.plugin.name ?? "") : Object.keys(step).join(", ");
};
