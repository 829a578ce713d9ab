/*
 * Checks which entries a typed text finds and in what order, on one fixed list.
 */
import { expect, it } from "vitest";
import { findEntries } from "./find-entries.ts";

/**
 * "Port Forwards" stands before "Pods" and "pre-prod" before "prod", so the expected results
 * cannot come from the list's own order. "api logs" needs both the detail and the title.
 */
const entries = [
  { title: "Logs", detail: "api-7f" },
  { title: "Port Forwards" },
  { title: "Pods", aliases: ["pods", "pod", "po"] },
  { title: "Deployments", aliases: ["deployments", "deployment", "deploy"] },
  { title: "Tab: Deployments · test" },
  { title: "Cluster: pre-prod", aliases: ["pre-prod"] },
  { title: "Cluster: prod", aliases: ["prod"] },
];

it.each([
  ["po", ["Pods", "Port Forwards"]],
  ["deploy", ["Deployments", "Tab: Deployments · test"]],
  ["deployments", ["Deployments", "Tab: Deployments · test"]],
  ["api logs", ["Logs"]],
  ["prod", ["Cluster: prod", "Cluster: pre-prod"]],
  ["", entries.map(({ title }) => title)],
])("finds for %j what is named so before what only has it", (typed, expected) => {
  expect(findEntries(entries, typed).map(({ title }) => title)).toEqual(expected);
});
