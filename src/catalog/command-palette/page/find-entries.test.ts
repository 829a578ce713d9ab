import { expect, it } from "vitest";
import { findEntries } from "./find-entries.ts";

const entries = [
  { title: "Logs", detail: "api-7f" },
  { title: "Port Forwards" },
  { title: "Pods", aliases: ["pods", "pod", "po"] },
  { title: "Deployments", aliases: ["deployments", "deployment", "deploy"] },
  { title: "Tab: Deployments · test" },
];

it.each([
  ["po", ["Pods", "Port Forwards"]],
  ["deploy", ["Deployments", "Tab: Deployments · test"]],
  ["deployments", ["Deployments", "Tab: Deployments · test"]],
  ["api logs", ["Logs"]],
  ["", entries.map(({ title }) => title)],
])("finds for %j what is named so before what only has it", (typed, expected) => {
  expect(findEntries(entries, typed).map(({ title }) => title)).toEqual(expected);
});
