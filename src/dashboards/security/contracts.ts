import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { ChartData } from "#ui/components/charts/chart.tsx";
import { getTableKind } from "#ui/components/table/contracts.ts";
import type { OciImage } from "./oci-image.ts";
import type { Overview } from "./overview.ts";
import type { TrivyResourceKubeObject } from "./trivy-resources.ts";

/** Whether a cluster has the reports of the Trivy Operator. */
export const detectTrivyOperatorInjectionToken = getInjectionToken2<
  (clusterId: string) => IComputedValue<boolean>
>({ id: "detect-trivy-operator", cardinality: "one" })();

// The lists of the security center, for those who add columns and toolbar items to them

export const latestCriticalVulnerabilitiesTableKind = getTableKind<Overview>()(
  "latest-critical-vulnerabilities",
);
export const ociImagesTableKind = getTableKind<OciImage>()("oci-images");
export const configurationAuditsTableKind =
  getTableKind<TrivyResourceKubeObject>()("configuration-audits");
export const combinedRolesTableKind = getTableKind<TrivyResourceKubeObject>()("combined-roles");

/** The charts about images: how many were scanned, with which result, and how much was found in all of them. */
export const getImageChartDataInjectionToken =
  getServiceInjectionToken<
    (
      images: readonly OciImage[],
    ) => Readonly<Record<"status" | "results" | "vulnerabilities", ChartData>>
  >("get-image-chart-data");

export const getExposedSecretsChartDataInjectionToken = getServiceInjectionToken<
  (images: readonly OciImage[]) => ChartData
>("get-exposed-secrets-chart-data");
