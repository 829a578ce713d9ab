/*
 * Checks on a CronJob that plain values of variables and the last applied configuration are left
 * out, while names, references and other annotations stay.
 */
import { expect, it } from "vitest";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toSharedResource } from "./shared-resource.ts";

it("shares nothing of a workload that may be a password", () => {
  // One variable holds its value, the other just refers to a secret; the two must be treated
  // differently.
  const container = (name: string) => ({
    name,
    image: "web:1",
    env: [
      { name: "PASSWORD", value: `secret of ${name}` },
      { name: "TOKEN", valueFrom: { secretKeyRef: { name: "web", key: "token" } } },
    ],
  });
  // A CronJob has its pod spec deepest, under two templates, so the search must go through nested
  // objects.
  const cronJob = {
    kind: "CronJob",
    metadata: {
      name: "web",
      annotations: {
        "kubectl.kubernetes.io/last-applied-configuration": "secret",
        team: "shop",
      },
    },
    spec: {
      jobTemplate: {
        spec: {
          template: {
            spec: { containers: [container("web")], initContainers: [container("setup")] },
          },
        },
      },
    },
  } as unknown as KubeObject;

  const shared = JSON.stringify(toSharedResource(cronJob));

  expect(shared).not.toContain("secret of");
  expect(shared).not.toContain("last-applied");
  expect(shared).toContain('{"name":"PASSWORD"}');
  expect(shared).toContain('"secretKeyRef":{"name":"web","key":"token"}');
  expect(shared).toContain('"team":"shop"');
});
