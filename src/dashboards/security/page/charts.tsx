/*
 * Draws the pies that sum up the images of the selected namespaces. ChartsOfImages filters the
 * store's images, has the injected functions turn them into chart data, and leaves out charts for
 * which no scan has finished. ChartsRow then draws those that it got. As an observer, the
 * component renders again when the scan state that it has read changes.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  type ClusterTab,
  selectedNamespacesForFilteringInjectionToken,
} from "#kube/namespaces/contracts.ts";
import type { ChartData } from "#ui/components/charts/chart.tsx";
import { OstrelChartLegend } from "#ui/components/charts/chart-legend.tsx";
import { PieChart } from "#ui/components/charts/pie-chart.tsx";
import { Heading } from "#ui/components/layout/headings.tsx";
import { Div } from "#ui/elements/elements.ts";
import { isEmptyChartData } from "../chart-data.ts";
import {
  getExposedSecretsChartDataInjectionToken,
  getImageChartDataInjectionToken,
} from "../contracts.ts";
import { ociImageStoreInjectionToken } from "../stores.ts";

/**
 * The order of these keys is the order of the pies on the page.
 */
const titles = {
  status: "Status",
  results: "Results",
  vulnerabilities: "Vulnerabilities",
  exposedSecrets: "Exposed Secrets",
} as const;

type ChartName = keyof typeof titles;

/**
 * Object.keys is typed as plain strings, hence the cast.
 */
const names = Object.keys(titles) as readonly ChartName[];

/** Pies beside each other, each under its title. */
const ChartsRow = ({
  charts,
}: {
  readonly charts: Readonly<Partial<Record<ChartName, ChartData>>>;
}) => (
  <Div
    $flex={{ wrap: true, horizontalAlign: "space-around", gap: "m" }}
    $padding="m"
    $backgroundColor="backgroundPrimary"
  >
    {names.map((name) => {
      // A chart that was left out is undefined here and draws nothing, while one that is there but
      // empty says "None".
      const data = charts[name];

      return (
        data && (
          <Div key={name} $flex={{ direction: "vertical", gap: "s" }}>
            <Heading.Subsection>{titles[name]}</Heading.Subsection>
            <Div
              $flex={{
                direction: name === "exposedSecrets" ? "vertical" : "horizontal",
                gap: "m",
                verticalAlign: "center",
              }}
            >
              {isEmptyChartData(data) ? (
                <Div $color="textMuted">None</Div>
              ) : (
                <>
                  <Div $relative style={{ width: 100, height: 100 }}>
                    <PieChart data={data} />
                  </Div>
                  <OstrelChartLegend $font={{ size: "xs" }} data={data} />
                </>
              )}
            </Div>
          </Div>
        )
      );
    })}
  </Div>
);

/** All images of the namespaces that the tab shows, at a glance. */
export const ChartsOfImages = observer((tab: ClusterTab) => {
  const store = useInject(ociImageStoreInjectionToken, tab);
  const selected = new Set(useInject(selectedNamespacesForFilteringInjectionToken, tab).get());
  const getImageChartData = useInject(getImageChartDataInjectionToken);
  const getExposedSecretsChartData = useInject(getExposedSecretsChartDataInjectionToken);
  // One selected namespace is enough. An image without pods has no namespaces, so it is never
  // counted.
  const images = store.items.filter((image) =>
    image.getNamespaces().some((namespace) => selected.has(namespace)),
  );

  // The status is split off because it is shown even before any scan has finished, unlike the
  // rest.
  const { status, ...ofVulnerabilities } = getImageChartData(images);
  // The name is also that of the field on the image that holds the state.
  const isAnyScanned = (name: "vulnerabilities" | "exposedSecrets") =>
    images.some((image) => image[name].get().status === "scanned");

  // Without images nothing is drawn, not even the row. Spreading false adds no keys, so if
  // vulnerabilities were scanned but secrets were not, only the secrets pie is missing.
  return (
    images.length > 0 && (
      <ChartsRow
        charts={{
          status,
          // "None" is what only a scan can find.
          ...(isAnyScanned("vulnerabilities") && ofVulnerabilities),
          ...(isAnyScanned("exposedSecrets") && {
            exposedSecrets: getExposedSecretsChartData(images),
          }),
        }}
      />
    )
  );
});
