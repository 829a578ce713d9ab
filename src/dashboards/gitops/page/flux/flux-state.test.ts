/*
 * Checks the state derived from the Ready condition, the suspension and the kind of an object.
 */
import { expect, it } from "vitest";
import { Kustomization } from "#kube/kinds/flux/deployers.ts";
import { Alert, Provider, Receiver } from "#kube/kinds/flux/notifications.ts";
import { HelmRepository } from "#kube/kinds/flux/sources.ts";
import { getFluxState } from "./flux-state.ts";

// A row holds the expected state, the class, the spec and optionally the status and reason of the
// condition. The suspended Kustomization also carries a failure, which pins down that suspension
// wins.
it.each([
  ["ready", Kustomization, {}, "True"],
  ["failing", Kustomization, {}, "False", "BuildFailed"],
  ["waiting", Kustomization, {}, "False", "DependencyNotReady"],
  ["reconciling", Kustomization, {}, "Unknown"],
  ["reconciling", Kustomization, {}],
  ["suspended", Kustomization, { suspend: true }, "False", "BuildFailed"],
  ["ready", Alert, {}],
  ["ready", Provider, {}],
  ["suspended", Provider, { suspend: true }],
  ["reconciling", Receiver, {}],
  ["ready", HelmRepository, { type: "oci" }],
  ["reconciling", HelmRepository, {}],
])("says %s of a %o with %o whose condition is %s", (state, Kind, spec, status?, reason?) => {
  // Without a status the object gets no condition at all, which differs from one that is
  // "Unknown".
  const conditions = status ? [{ type: "Ready", status, reason }] : [];

  expect(getFluxState(new Kind({ spec, status: { conditions } }))).toBe(state);
});
