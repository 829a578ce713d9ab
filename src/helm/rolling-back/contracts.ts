import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { HelmReleaseRecord } from "#helm/releases/contracts.ts";

export type ReleaseToRollBack = {
  readonly clusterId: string;
  readonly release: HelmReleaseRecord;
};

/** Lets the user choose the revision of a release to go back to. */
export const openHelmReleaseRollbackDialogInjectionToken = getInjectionToken2<
  () => (release: ReleaseToRollBack) => void
>({ id: "open-helm-release-dialog", cardinality: "one" })();
