/*
 * Checks how mergeObjects matches items of nested lists by running one changed container at a time
 * against the same two containers. The cases cover replacing a field, appending an unknown item,
 * replacing a list of plain strings, and matching by a key other than the name.
 */
import { expect, it } from "vitest";
import { mergeObjects } from "./merge-objects.ts";

const web = {
  name: "web",
  image: "web:1",
  args: ["--quiet", "--fast"],
  ports: [
    { name: "http", containerPort: 80 },
    { name: "metrics", containerPort: 9090 },
  ],
  volumeMounts: [
    { name: "data", mountPath: "/data" },
    { name: "data", mountPath: "/backup" },
  ],
};
const proxy = { name: "proxy", image: "proxy:1" };

it.each([
  [{ image: "proxy:2", name: "proxy" }, [web, { ...proxy, image: "proxy:2" }]],
  [{ name: "new", image: "new" }, [web, proxy, { name: "new", image: "new" }]],
  [{ name: "web", args: ["--loud"] }, [{ ...web, args: ["--loud"] }, proxy]],
  [
    { name: "web", ports: [{ containerPort: 80, protocol: "TCP" }] },
    [
      { ...web, ports: [{ name: "http", containerPort: 80, protocol: "TCP" }, web.ports[1]] },
      proxy,
    ],
  ],
  [
    { name: "web", volumeMounts: [{ name: "data", mountPath: "/new" }] },
    [{ ...web, volumeMounts: [...web.volumeMounts, { name: "data", mountPath: "/new" }] }, proxy],
  ],
])("finds the item of a list that %j changes", (change, containers) => {
  // The change never mentions replicas, so its survival shows that fields missing from the part
  // are kept.
  const whole = { replicas: 1, containers: [web, proxy] };

  expect(mergeObjects(whole, { containers: [change] })).toEqual({ replicas: 1, containers });
});
