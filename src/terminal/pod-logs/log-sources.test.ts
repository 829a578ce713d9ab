/*
 * Checks which containers are shown when the chosen pods vanish from an observable list and others
 * come instead.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { allSources, createLogSources } from "./page/log-sources.ts";

const getPod = (name: string) =>
  new Pod({
    metadata: { name, uid: name },
    spec: { containers: [{ name: "web" }, { name: "proxy" }] },
  } as never);

it("goes on with the pods that take the place of the one that was chosen", () => {
  const pods = observable.box([getPod("old-1"), getPod("old-2")], { deep: false });
  const sources = createLogSources(
    computed(() => pods.get()),
    observable.box(allSources, { deep: false }),
  );
  const getShown = () =>
    sources.sources.get().map(({ pod, containerName }) => `${pod.getName()}/${containerName}`);

  sources.selectPods(["old-1"]);
  sources.selectContainers(["web"]);
  expect(getShown()).toEqual(["old-1/web"]);

  // No chosen pod is left, so all new ones are shown, but still only their web container.
  runInAction(() => pods.set([getPod("new-1"), getPod("new-2")]));
  expect(getShown()).toEqual(["new-1/web", "new-2/web"]);

  // Choosing no pod shows nothing, unlike a choice whose pods are gone.
  sources.selectPods([]);
  expect(getShown()).toEqual([]);
});
