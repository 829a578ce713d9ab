import { computed, observable } from "mobx";
import { expect, it, vi } from "vitest";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
} from "#kube/clusters/contracts.ts";
import { showEphemeralTabInjectionToken } from "#resources/tabs/contracts.ts";
import { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";
import { customResourcesSkillInjectable } from "./custom-resources-skill.ts";
import { kubectlSkillInjectable } from "./kubectl-skill.ts";

/**
 * The signal is the one part of a call that is filled in here; the cast lets the rest be left out.
 */
const call = { signal: new AbortController().signal } as never;

it("tells the model that kubectl has found nothing", async () => {
  const di = createContainer("test");
  di.register(
    kubectlSkillInjectable,
    getInjectable2({
      id: "run-kubectl",
      injectionToken: runKubectlInjectionToken,
      instantiate: () => () => async () => "",
    }),
  );
  const { invoke } = di.inject(kubectlSkillInjectable);

  expect(await invoke({ clusterId: "one", command: ["get", "pods"] }, call)).toBe(
    "Nothing was found: kubectl succeeded, and wrote no output.",
  );
});

it("shows the custom resources that a cluster has, and tells the model of those that it hasn't", async () => {
  const showTab = vi.fn(async () => "tab");
  // Stands for a user who goes on typing until the test resolves it.
  const typing = Promise.withResolvers<void>();
  const di = createContainer("test");
  di.register(
    customResourcesSkillInjectable,
    provide(showEphemeralTabInjectionToken, async () => showTab),
    provide(userInputInjectionToken, () => ({ notice: noop, untilPause: () => typing.promise })),
    getInjectable2({
      id: "is-ready",
      injectionToken: clusterIsReadyInjectionToken,
      instantiate: () => () => computed(() => true),
    }),
    getInjectable2({
      id: "known-resources",
      injectionToken: clusterKnownResourcesInjectionToken,
      // The paths hold the group and the plural name without a version, just as the skill builds
      // them.
      instantiate: () => () => observable.set(["/apis/cert-manager.io/certificates"]),
    }),
  );
  const { invoke } = di.inject(customResourcesSkillInjectable);
  const request = { clusterId: "one", group: "cert-manager.io" };

  await expect(invoke({ ...request, resourceName: "certs" }, call)).rejects.toThrow(
    'There is no such view: the cluster has no "certs" in the API group "cert-manager.io".',
  );
  // The refusal comes before a tab is opened, so the user's view stays as it was.
  expect(showTab).not.toHaveBeenCalled();

  // Not awaited yet, because the call can't finish while the typing lasts.
  const showing = invoke({ ...request, resourceName: "certificates" }, call);
  // Gives the call time to get as far as it can; without it, the next check would hold even if the
  // skill didn't wait.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(showTab).not.toHaveBeenCalled();
  typing.resolve();
  expect(await showing).toBe("Done");
  expect(showTab).toHaveBeenCalled();
});
