/*
 * Follows a path from kubectl's notation through its conversion to the value it reads, and on to
 * the text of a table cell. Paths that are faulty or would read too much must give undefined and a
 * warning.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import {
  convertKubectlJsonPathToNodeJsonPath,
  formatJSONValue,
  safeJSONPathValue,
} from "./json-path.ts";

// "..metadata.." loses one leading point and the two at its end, then gets "$." in front:
// "$..metadata". Points after a backslash part no names, so the label stays whole and goes into
// brackets for its "/".
it.each([
  [".metadata.name", "$.metadata.name"],
  ["$.a", "$.a"],
  ["..metadata..", "$..metadata"],
  ["a...b", "$.a..b"],
  [".spec.containers[].image", "$.spec.containers[0].image"],
  ["['a']", "$['a']"],
  [".metadata.labels.app\\.kubernetes\\.io/name", "$.metadata.labels['app.kubernetes.io/name']"],
  ["my-field.name", "$['my-field'].name"],
  [".spec.node-pools[0].size", "$.spec['node-pools'][0].size"],
  [".metadata.annotations['a\\.b/c']", "$.metadata.annotations['a.b/c']"],
])("writes %j as %j", (path, converted) => {
  expect(convertKubectlJsonPathToNodeJsonPath(path)).toBe(converted);
});

describe("safeJSONPathValue", () => {
  const pod = {
    metadata: { name: "web", labels: { "app.kubernetes.io/name": "nginx" } },
    spec: { containers: [{ name: "a" }, { name: "b" }] },
    status: {
      conditions: [
        { type: "Ready-Now", status: "False" },
        { type: "Ready", status: "True" },
        { type: "example.com/Ready", status: "Unknown" },
      ],
    },
  };

  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});

  afterEach(() => {
    warn.mockClear();
  });

  // The commas and points in 'a,b..c,d' are quoted, so they do not count towards the limit of two.
  // A wildcard or slice gives a list, even an empty one; a filter gives its first match.
  it.each([
    [".metadata.name", "web"],
    [".metadata.labels.app\\.kubernetes\\.io/name", "nginx"],
    [".metadata.uid", undefined],
    [".spec.containers[*].name", ["a", "b"]],
    [".spec.containers[1:].name", ["b"]],
    [".spec.volumes[*].name", []],
    [".spec.containers[?(@.name != 'a,b..c,d')].name", "a"],
    [".spec.containers[-1].name", "b"],
    [".status.conditions[?(@.type=='Ready')].status", "True"],
    ['.status.conditions[?(@.type=="Ready-Now")].status', "False"],
    ['.status.conditions[?(@.type=="example.com/Ready")].status', "Unknown"],
    [".constructor.name", undefined],
  ])("reads %s", (path, value) => {
    expect(safeJSONPathValue(pod, path)).toEqual(value);
    expect(warn).not.toHaveBeenCalled();
  });

  // "$..*..*..*" has three steps to all depths and "$[*,*][*,*][*,*]" three commas, each one more
  // than compile allows. The last path is refused because its filter starts from the root again.
  it.each([
    ".spec.containers[",
    ".spec.containers[(@.length=1)]",
    ".spec.containers[?(@.constructor.constructor('return process')())]",
    ".spec.containers[?search(@.name, '(a+)+$')]",
    "$..*..*..*",
    "$[*,*][*,*][*,*]",
    ".spec.containers[?($..name)]",
  ])("refuses %s", (path) => {
    expect(safeJSONPathValue(pod, path)).toBeUndefined();
    expect(warn).toHaveBeenCalledWith("[JSON-PATH]: failed to parse jsonpath", expect.any(Error));
  });
});

it.each([
  [undefined, ""],
  [null, ""],
  [0, "0"],
  [false, "false"],
  [[1, { a: 2 }, ["b"]], '1, {"a":2}, b'],
])("writes %j into a cell as %j", (value, text) => {
  expect(formatJSONValue(value)).toBe(text);
});
