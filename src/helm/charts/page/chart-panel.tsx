/*
 * Draws the details panel of one chart: icon, description, install button, version choice, facts
 * and readme. The icon and the facts come from the chart that was opened, while the selector, the
 * readme and the install button follow the version chosen by the user. Those three don't pass the
 * choice to each other; they find the same one in the container by the repository and name of the
 * chart. The panel is registered for the chart kind, so it appears once a tab's panel is set to
 * that kind.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isLoading } from "#core/utilities/reactive/loadable.ts";
import {
  type DetailsPanelPartProps,
  detailsPanelPresentationInjectionToken,
} from "#resources/details/panels/contracts.ts";
import { AsyncButton } from "#ui/components/buttons/button.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";
import { Markdown } from "#ui/components/markdown/markdown.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import type { HelmChart } from "../contracts.ts";
import { HelmChartIcon } from "./chart-icon.tsx";
import {
  type BasicHelmChart,
  helmChartVersionChoiceInjectable,
  readmeOfSelectedHelmChartInjectable,
} from "./chart-versions.ts";
import { installSelectedHelmChartVersionInjectable } from "./install.ts";
import { helmChartPanelKind, type ShownChart } from "./shown-chart.ts";

/**
 * The value of an option is the whole chart of that version and not its number, which lets the
 * label tell whether it is deprecated. Until the versions have arrived there are no options and no
 * value.
 */
const HelmChartVersionSelector = observer((chart: BasicHelmChart) => {
  const { value, options, onChange } = useInject(helmChartVersionChoiceInjectable, chart);

  return (
    <Select
      aria-label="Version"
      options={options.get()}
      value={value.get()}
      onChange={onChange}
      formatOptionLabel={({ label, value: version }) => (
        <Span
          $style={{ textDecoration: version.isDeprecated() ? "line-through" : undefined }}
          title={version.isDeprecated() ? "Deprecated" : undefined}
        >
          {label}
        </Span>
      )}
    />
  );
});

/**
 * Goes through three states: a spinner while loading, then either the text or the message of the
 * failure. HTML inside the readme is skipped, so only its Markdown is drawn.
 */
const HelmChartReadme = observer((chart: BasicHelmChart) => {
  const readme = useInject(readmeOfSelectedHelmChartInjectable, chart).get();

  if (isLoading(readme)) {
    return <Spinner $size="xl" />;
  }

  return readme.value.isOk ? (
    <Markdown skipHtml>{readme.value.value}</Markdown>
  ) : (
    <Span $color="critical">{readme.value.error}</Span>
  );
});

/**
 * The home of a chart is whatever its author wrote. Only an address that begins with http or https
 * becomes a link; an empty one or one of another scheme stays plain text.
 */
const isWebPage = (address: string) => /^https?:\/\//.test(address);

/** The details of a chart, with a way to install it. */
export const HelmChartDetailsContent = ({
  clusterId,
  chart,
  tabId,
}: ShownChart & { readonly tabId: string }) => {
  // These two fields are the key of the version choice. The tab is not part of it, so two tabs
  // that show the same chart share the chosen version.
  const basicChart = { repo: chart.getRepository(), name: chart.getName() };
  // The installer is instantiated asynchronously, as it waits for the dock of the cluster, hence
  // this hook in place of `useInject`. Unlike the choice, it is keyed by cluster and tab too.
  const install = useInjectDeferAwait(installSelectedHelmChartVersionInjectable, {
    ...basicChart,
    clusterId,
    tabId,
  });
  const home = chart.getHome();

  return (
    <>
      <Div $flex={{ verticalAlign: "center", gap: "m" }} $padding="s">
        <HelmChartIcon imageUrl={chart.getIcon()} className="large" />
        <Div $flexChild $font={{ bold: true }}>
          {chart.getDescription()}
        </Div>
        <AsyncButton primary label="Install" onClick={install} />
      </Div>
      <DrawerItem name="Version">
        <HelmChartVersionSelector {...basicChart} />
      </DrawerItem>
      <DrawerItem name="Home">
        {isWebPage(home) ? <BrowserLink to={home}>{home}</BrowserLink> : home}
      </DrawerItem>
      <DrawerItem name="Maintainers">
        {chart.getMaintainers().map(({ name, email }) => (
          <div key={`${name}${email}`}>
            {name}
            {email && `<${email}>`}
          </div>
        ))}
      </DrawerItem>
      {chart.getKeywords().length > 0 && (
        <DrawerItem name="Keywords" labelsOnly>
          {chart.getKeywords().map((keyword) => (
            <Badge key={keyword} label={keyword} />
          ))}
        </DrawerItem>
      )}
      <Div $padding="s">
        <HelmChartReadme {...basicChart} />
      </Div>
    </>
  );
};

type PartProps = DetailsPanelPartProps<ShownChart>;

const getTitle = (chart: HelmChart) => `Chart: ${chart.getFullName()}`;

export const helmChartPanelInjectable = getInjectable({
  id: "helm-chart-panel",
  injectionToken: detailsPanelPresentationInjectionToken.for(helmChartPanelKind).for([]),
  instantiate: () => ({
    Title: ({ params: { chart } }: PartProps) => getTitle(chart),
    Toolbar: () => null,
    // The key makes React mount the content anew when another chart is shown in the same tab, so
    // no local state of the former chart is left over.
    Content: ({ params, tabId }: PartProps) => (
      <HelmChartDetailsContent key={params.chart.getFullName()} {...params} tabId={tabId} />
    ),
  }),
});
