import type { Diagnosis, Journal } from "./activity-journal.ts";

export type Misbehaviour = "crash-or-hang" | "blank-window" | "render-failure";

export type Finder = "journal" | "search" | "window-content" | "render-error";

/** The verdict of the journal of the page before about why that went down. */
export type Verdict =
  | { readonly kind: "nothing" }
  | {
      readonly kind: "culprit";
      readonly packageJsonPath: string;
      readonly misbehaviour: Misbehaviour;
      readonly foundBy: Finder;
      /** Of the search that found it. */
      readonly steps: number;
    }
  | { readonly kind: "search"; readonly diagnosis: Diagnosis }
  | { readonly kind: "too-many-to-search"; readonly suspects: readonly string[] };

/** A search among more would take the user too long. */
const mostSuspects = 32;

/** Lets half of the suspects load, and holds back the rest. */
const getStep = (suspects: readonly string[], step: number, steps: number): Diagnosis => {
  const half = Math.ceil(suspects.length / 2);

  return { letsLoad: suspects.slice(0, half), heldBack: suspects.slice(half), step, steps };
};

export const startSearch = (suspects: readonly string[], stepsBefore = 0): Diagnosis =>
  getStep(suspects, stepsBefore + 1, stepsBefore + Math.ceil(Math.log2(suspects.length)) + 1);

/** The step after one whose extensions have loaded while the window still stands. */
export const continueSearch = ({ heldBack, step, steps }: Diagnosis): Diagnosis =>
  getStep(heldBack, step + 1, steps);

export const getVerdict = ({ activity, diagnosis, blankedBy }: Journal): Verdict => {
  if (blankedBy) {
    return {
      kind: "culprit",
      packageJsonPath: blankedBy,
      misbehaviour: "blank-window",
      foundBy: "window-content",
      steps: 0,
    };
  }

  const running = activity.filter(({ phase }) => phase === "running");
  // What an earlier step has let load stood the test.
  const busy = activity.filter(
    ({ packageJsonPath }) => !diagnosis || diagnosis.letsLoad.includes(packageJsonPath),
  );
  const suspects = (running.length > 0 ? running : busy).map((each) => each.packageJsonPath);
  const [suspect] = suspects;

  if (suspect === undefined) {
    // The page ended for another reason, and the search goes on where it was.
    return diagnosis ? { kind: "search", diagnosis } : { kind: "nothing" };
  }

  if (suspects.length === 1) {
    return {
      kind: "culprit",
      packageJsonPath: suspect,
      misbehaviour: "crash-or-hang",
      foundBy: diagnosis ? "search" : "journal",
      steps: diagnosis?.step ?? 0,
    };
  }

  return suspects.length > mostSuspects
    ? { kind: "too-many-to-search", suspects }
    : { kind: "search", diagnosis: startSearch(suspects, diagnosis?.step) };
};
