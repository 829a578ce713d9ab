/*
 * Checks which roles a replica set gets from its hash under both strategies.
 */
import { expect, it } from "vitest";
import { Rollout } from "#kube/kinds/argo/rollout.ts";
import { revisionRoles } from "./rollout-revisions.tsx";

/**
 * The stable hash is fixed at "a"; the selectors vary.
 */
const blueGreen = (activeSelector: string, previewSelector: string) =>
  new Rollout({
    spec: { strategy: { blueGreen: {} } },
    status: { stableRS: "a", blueGreen: { activeSelector, previewSelector } },
  });

/**
 * Stable is "a" here too, so "b" stands for an update under way.
 */
const canary = (currentPodHash: string) =>
  new Rollout({ spec: { strategy: { canary: {} } }, status: { stableRS: "a", currentPodHash } });

// The last two rows cover an unknown hash and a missing one.
it.each([
  ["stable, active", blueGreen("a", "a"), "a"],
  ["preview", blueGreen("a", "b"), "b"],
  ["stable", canary("a"), "a"],
  ["canary", canary("b"), "b"],
  ["", canary("b"), "c"],
  ["", canary("b"), undefined],
])('knows a replica set as "%s"', (roles, rollout, hash) => {
  expect(revisionRoles(rollout, hash).join(", ")).toBe(roles);
});
