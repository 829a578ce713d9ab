/*
 * Condenses the followed Flux objects and reports into one status and shows it as a banner with
 * the version. Trouble with the components of Flux comes first, then the worst state found among
 * the objects, and only then a healthy or partly suspended result. Both injectables await the
 * followed lists once and return a computed value, so later changes reach the observing banner
 * without another injection.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { FluxReport } from "#kube/kinds/flux/flux-report.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import {
  AutoRenewIcon,
  ErrorOutlineIcon,
  PauseCircleIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Span } from "#ui/elements/elements.ts";
import { getHealthWithoutTrouble, HealthBanner, type HealthStatus } from "../panels.tsx";
import { fluxObjectsInjectable, fluxReportsInjectable } from "./flux-objects.ts";
import { type FluxState, getFluxState } from "./flux-state.ts";

const join = (names: readonly string[]) => names.join(", ");

const getComponentsTrouble = (report: FluxReport | undefined): HealthStatus | undefined => {
  // Compares with false on purpose: a component whose readiness is undefined does not count as
  // broken, and neither does a missing report.
  const broken = (report?.getComponents() ?? []).filter(({ ready }) => ready === false);

  return broken.length === 0
    ? undefined
    : {
        key: "controllers-not-ready",
        label: "Flux is not running as it should",
        detail: broken.map(({ name, status = "not ready" }) => `${name}: ${status}`).join(" · "),
        color: "critical",
        Icon: ErrorOutlineIcon,
      };
};

/** The worst of what is known, first. */
const statuses: readonly (readonly [FluxState, Omit<HealthStatus, "key" | "detail">])[] = [
  ["failing", { label: "Failing", color: "critical", Icon: ErrorOutlineIcon }],
  ["waiting", { label: "Waiting", color: "warning", Icon: AutoRenewIcon }],
  ["reconciling", { label: "Reconciling", color: "primary", Icon: AutoRenewIcon }],
];

export const fluxHealthStatusInjectable = getInjectable({
  id: "flux-health-status",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, { clusterId }: ClusterTab) => {
    const objects = await di.inject(fluxObjectsInjectable, clusterId);
    const reports = await di.inject(fluxReportsInjectable, clusterId);

    return computed((): HealthStatus => {
      const trouble = getComponentsTrouble(reports.items.get()[0]);
      const items = objects.items.get();
      // A state that no object is in gets no key, so `has` below means at least one object, and
      // `statuses` can be searched from worst to mildest.
      const byState = Map.groupBy(items, getFluxState);
      const worst = statuses.find(([state]) => byState.has(state));

      if (trouble) {
        return trouble;
      }

      if (worst) {
        const [key, status] = worst;
        // Only the objects in the worst state are named. With one failing and two waiting, the
        // detail lists the failing one, such as "Kustomization web".
        const names = (byState.get(key) ?? []).map(
          (object) => `${object.kind} ${object.getName()}`,
        );

        return { ...status, key, detail: join(names) };
      }

      // Reached only when no object is failing, waiting or reconciling, which leaves ready and
      // suspended ones.
      const status = getHealthWithoutTrouble(objects, `All ${items.length} objects are reconciled`);
      const suspendedCount = byState.get("suspended")?.length ?? 0;

      // Suspension softens only a "healthy" result; any other status passes unchanged. With 2 of
      // 12 objects suspended, the detail starts with "2 of 12 objects are suspended".
      return status.key === "healthy" && suspendedCount > 0
        ? {
            key: "suspended",
            label: "Healthy, partly suspended",
            detail: `${suspendedCount} of ${items.length} objects are suspended, all others reconciled`,
            color: "warning",
            Icon: PauseCircleIcon,
          }
        : status;
    });
  },
});

type FluxVersion = {
  readonly distributionVersion: string | undefined;
  readonly operatorVersion: string | undefined;
  readonly platform: string | undefined;
};

export const fluxVersionInjectable = getInjectable({
  id: "flux-version",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, { clusterId }: ClusterTab) => {
    const { items } = await di.inject(fluxReportsInjectable, clusterId);

    return computed((): FluxVersion => {
      // Just the first report is read. An empty list leaves it undefined, and with it the three
      // fields.
      const [report] = items.get();

      return {
        distributionVersion: report?.getDistributionVersion(),
        operatorVersion: report?.getOperatorVersion(),
        platform: report?.getPlatform(),
      };
    });
  },
});

/** How Flux is doing, and which version of it runs. */
export const FluxHealthBanner = observer((tab: ClusterTab) => {
  const status = useInject(fluxHealthStatusInjectable, tab).get();
  const { distributionVersion, operatorVersion, platform } = useInject(
    fluxVersionInjectable,
    tab,
  ).get();

  // The version text depends on the distribution version. The platform appears only in the
  // tooltip, which in turn needs the operator version.
  return (
    <HealthBanner status={status}>
      {distributionVersion && (
        <Span
          $font={{ noWrap: true }}
          {...(operatorVersion !== undefined && {
            $tooltip: [`Flux Operator ${operatorVersion}`, platform].filter(Boolean).join(" · "),
          })}
        >
          Flux {distributionVersion}
        </Span>
      )}
    </HealthBanner>
  );
});
