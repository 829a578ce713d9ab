/*
 * Checks the wording of the analysis actions: the message the user sees for one or several
 * objects, and the context that tells the tool what was selected and how to proceed.
 */
import { expect, it } from "vitest";
import { analysisActions, getContext } from "./analysis.ts";

/**
 * Kind, version, name and namespace are the parts that the context's line about an object is made
 * of.
 */
const getPod = (name: string) => ({
  kind: "Pod",
  apiVersion: "v1",
  metadata: { name, namespace: "shop" },
});

it("asks about one object, and about several by their number", () => {
  // The order counts as well, since the pairs are compared by position.
  expect(analysisActions.map(({ getMessage }) => [getMessage(1), getMessage(3)])).toEqual([
    [
      "Analyze the recent Kubernetes events for this resource",
      "Analyze the recent Kubernetes events for these 3 resources",
    ],
    [
      "Analyze the recent metrics for this resource",
      "Analyze the recent metrics for these 3 resources",
    ],
    ["Analyze the recent logs for this resource", "Analyze the recent logs for these 3 resources"],
    ["Analyze the related resources", "Analyze the related resources for these 3 items"],
  ]);
});

it.each(analysisActions)(
  "tells the tool what was selected, and how to go about it: $id",
  (action) => {
    const lines = getContext(action, [getPod("web-1"), getPod("web-2")]).split("\n");

    // Looks for the second pod, so a context that listed only the first would fail.
    expect(lines).toContain("- Pod (v1) `web-2` in the namespace `shop`");
    // Indented lines are the instructions. Each action must have exactly seven, so adding one to a
    // single action fails here.
    expect(lines.filter((line) => line.startsWith("  - "))).toHaveLength(7);
  },
);
