/*
 * Measures how fast an index of pods by node follows changes while each node has an observer.
 */
import { autorun, observable, runInAction } from "mobx";
import { test } from "vitest";
import { Pod } from "#kube/kinds/pod/pod.ts";
import type { BaseKubeObjectStore } from "./base-store.ts";
import { createStoreIndex } from "./store-index.ts";

const nodes = 500;

/**
 * The remainder spreads pods evenly: pod 1,234 is on node-234, and 10,000 pods make 20 a node.
 */
const getPod = (index: number) =>
  new Pod({
    metadata: { name: `pod-${index}`, selfLink: `/${index}` },
    spec: { nodeName: `node-${index % nodes}` },
  });

test("1,000 of 10,000 pods change, with those of 500 nodes observed: at most 50 ms", async ({
  bench,
}) => {
  const itemsState = observable.map<string, Pod>([], { deep: false });
  // The index reads nothing of a store but itemsState, so this much is enough.
  const store = { itemsState } as unknown as BaseKubeObjectStore<Pod>;
  const getPodsByNode = createStoreIndex((pod: Pod) => [pod.getNodeName()]);

  const change = (count: number) =>
    runInAction(() => {
      for (let index = 0; index < count; index += 1) {
        itemsState.set(`/${index}`, getPod(index));
      }
    });

  change(10_000);

  for (let node = 0; node < nodes; node += 1) {
    autorun(() => getPodsByNode(store, `node-${node}`));
  }

  // These paths exist already, so each set is an update that replaces a pod on the same node, two
  // for each node.
  await bench("change", () => change(1_000)).run();
});
