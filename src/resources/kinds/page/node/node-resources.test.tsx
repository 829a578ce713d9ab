/*
 * Checks in a browser that the resources of a node are worked out from a request for its own pods
 * while the pod store is still incomplete. The container's injectables are replaced by stubs, so
 * no cluster is needed.
 */
import { computed } from "mobx";
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { result } from "#core/utilities/results/result.ts";
import { apiKubeGetInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { Node } from "#kube/kinds/node/node.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { podsByNodeForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import { substitute } from "#testing/overrides.ts";
import { tableFeature } from "#ui/components/table/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { NodeResources } from "./node-resources.tsx";

/**
 * Four CPUs are allocatable, the base of the percentage expected below.
 */
const node = new Node({
  metadata: { name: "worker" },
  status: { capacity: { cpu: "4" }, allocatable: { cpu: "4" } },
});

/**
 * Its single container requests 3 CPUs, and there is no status, so the pod does not count as
 * ended.
 */
const pod = {
  metadata: { name: "web", namespace: "shop" },
  spec: { containers: [{ name: "web", resources: { requests: { cpu: "3" } } }] },
};

it("asks for the pods of the node alone while those of the cluster are loaded", async () => {
  // Nothing is rendered at first: this only yields the container, so that the stubs are in place
  // before the component asks for them.
  const { di, rerender } = await renderElements(null, tableFeature);
  const get = vi.fn(async () => result.ok({ items: [pod] }));
  // The index stays empty, so an amount on the page can only come from the request.
  substitute(di, podsByNodeForInjectionToken, Promise.resolve(() => computed(() => [])) as never);
  substitute(di, podStoreInjectionToken, { isComplete: false } as never);
  substitute(di, apiKubeGetInjectionToken, get as never);
  await rerender(<NodeResources object={node} clusterId="one" tabId="tab" />);

  // 3 requested of 4 allocatable is 75%.
  await expect.element(page.getByText("3 (75%)")).toBeVisible();
  expect(get).toHaveBeenCalledWith(
    expect.objectContaining({ query: [["fieldSelector", "spec.nodeName=worker"]] }),
  );
});
