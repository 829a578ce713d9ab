/*
 * Draws the details panel of a Helm release: title, toolbar and content, registered together for
 * its kind of panel. Toolbar and content each get the model from the same keyed injectable, so
 * they share one state. The content shows a spinner until there is a model, then either the
 * release or a failure that keeps trying to load. A successful load clears the error in the model,
 * which brings the release back without any further step.
 */
import { observer } from "mobx-react";
import { type ReactNode, useEffect } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { setControlledIntervalInjectionToken } from "#core/timers/contracts.ts";
import { formatLocalDate } from "#core/utilities/texts/dates.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { showKubeDetailsPanelForRefInjectionToken } from "#resources/details/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { Section } from "#resources/details/page/section.tsx";
import {
  type DetailsPanelPartProps,
  detailsPanelPresentationInjectionToken,
} from "#resources/details/panels/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Unavailable } from "#ui/components/code-editor/unavailable.tsx";
import { CopyTitle } from "#ui/components/drawer/drawer.tsx";
import { DrawerItem, DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";
import {
  hideHelmReleaseDetailsPanelInjectionToken,
  type SelectedHelmRelease,
} from "../contracts.ts";
import { releaseDetailsInjectable } from "./release-details.ts";
import type { ReleaseDetailsModel, ResourceGroup } from "./release-details-model.tsx";
import { HelmReleaseMenu } from "./release-menu.tsx";
import { ReleaseStatus } from "./release-status.tsx";
import { ReleaseValues } from "./release-values.tsx";
import { helmReleasePanelKind } from "./shown-release.ts";

type PartProps = DetailsPanelPartProps<SelectedHelmRelease>;

const Title = ({ params: { name } }: PartProps) => {
  const title = `Helm Release: ${name}`;

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }} title={title}>
        {title}
      </Span>
      <CopyTitle title={title} />
    </Div>
  );
};

/**
 * Yields nothing until the model is there, which callers have to allow for. It reads an
 * observable, so they must be observers to be drawn again when it arrives.
 */
const useModel = ({ params, tabId }: PartProps) =>
  useInject(releaseDetailsInjectable, { ...params, tabId }).value.get();

const Toolbar = observer((props: PartProps) => {
  const { params, tabId } = props;
  const hideDetails = useInject(hideHelmReleaseDetailsPanelInjectionToken, tabId);
  // Missing also when the first load has failed, and then there is no menu. After a later failure
  // the last loaded release is still there, and so is the menu.
  const detailed = useModel(props)?.detailedRelease.get();

  return (
    detailed && (
      <HelmReleaseMenu
        toolbar
        clusterId={params.clusterId}
        release={detailed.release}
        hideDetails={hideDetails}
      />
    )
  );
});

type Resource = ResourceGroup["resources"][number];

const nameColumn: DetailItemColumn<Resource> = {
  id: "name",
  header: "Name",
  size: 200,
  renderValue: ({ name }) => name,
};

const namespaceColumn: DetailItemColumn<Resource> = {
  id: "namespace",
  header: "Namespace",
  size: 140,
  // Empty for a resource without a namespace, which can stand in a group where another has one.
  renderValue: ({ namespace }) => namespace,
};

/**
 * Made once for the module, so the table receives the same array on each render.
 */
const columnsOfNamespaced = [nameColumn, namespaceColumn];
const columnsOfOthers = [nameColumn];

/**
 * One table for a group of equal version and kind, so namespace and name are enough to tell its
 * rows apart. The namespace column shows as soon as one resource of the group has a namespace.
 */
const Resources = ({
  group: { kind, isNamespaced, resources },
  ...tab
}: ClusterTab & { readonly group: ResourceGroup }) => {
  const show = useInjectDeferAwait(showKubeDetailsPanelForRefInjectionToken, tab);

  return (
    <>
      <DrawerSubTitle>{kind}</DrawerSubTitle>
      <DetailItemTable
        items={resources}
        columns={isNamespaced ? columnsOfNamespaced : columnsOfOthers}
        getRowId={({ name, namespace }) => `${namespace}/${name}`}
        primaryColumnId="name"
        onRowClick={show}
      />
    </>
  );
};

/** In milliseconds, before a release that could not be loaded is asked for again. */
const pause = 5_000;

/**
 * Stands in for the details after a failed load and asks again every five seconds as long as it is
 * mounted. The user can also try at once, and text not yet saved is handed over to be shown.
 */
const Failure = ({
  model,
  children,
}: {
  readonly model: ReleaseDetailsModel;
  readonly children: ReactNode;
}) => {
  const setControlledInterval = useInject(setControlledIntervalInjectionToken);

  useEffect(() => {
    // A try may start before the last one has been answered; the model then counts just the
    // latest.
    const stop = setControlledInterval(() => void model.load(), pause);

    // Runs when the release loads again and this component goes away, which ends the repeated
    // requests.
    return () => void stop();
  }, [model, setControlledInterval]);

  return (
    <Unavailable typedText={model.getUnsavedText()} tryAgain={model.load}>
      {children}
    </Unavailable>
  );
};

/**
 * Reads the model's boxes while rendering, so a reload updates the rows in place.
 */
const Details = observer(
  ({ model, params, tabId }: PartProps & { readonly model: ReleaseDetailsModel }) => {
    const failure = model.loadingError.get();

    // Compared with undefined, so that an error with an empty text counts as a failure too.
    if (failure !== undefined) {
      return <Failure model={model}>Failed to load release: {failure}</Failure>;
    }

    // Has to come after the check for a failure: if the first load has failed there is no release,
    // and this getter throws.
    const { release, notes } = model;
    const groups = model.groupedResources.get();

    // Notes and resources are left out when empty. The key of a group is unique, since grouping
    // yields one group for each pair of version and kind.
    return (
      <>
        <DrawerItem name="Chart">
          <Div $flex={{ verticalAlign: "center", gap: "s" }}>
            <Span>{release.chart}</Span>
            <Button
              primary
              label="Upgrade"
              $height="xl"
              $padding={{ horizontal: "xs", vertical: "zero" }}
              $onClick={model.startUpgradeProcess}
            />
          </Div>
        </DrawerItem>
        <DrawerItem name="Updated">
          <ReactiveDuration timestamp={release.updated} /> ago ({formatLocalDate(release.updated)})
        </DrawerItem>
        <DrawerItem name="Namespace">{release.getNs()}</DrawerItem>
        <DrawerItem name="Version">{release.getVersion()}</DrawerItem>
        <DrawerItem name="Status" labelsOnly>
          <ReleaseStatus status={release.getStatus()} />
        </DrawerItem>
        <Section title="Values">
          <ReleaseValues model={model} />
        </Section>
        {notes && (
          <Section title="Notes">
            <P $padding="s" $textSelectable className="NotesOfRelease">
              {notes}
            </P>
          </Section>
        )}
        {groups.length > 0 && (
          <Section title="Resources">
            {groups.map((group) => (
              <Resources
                key={`${group.apiVersion}/${group.kind}`}
                group={group}
                clusterId={params.clusterId}
                tabId={tabId}
              />
            ))}
          </Section>
        )}
      </>
    );
  },
);

const Content = observer((props: PartProps) => {
  const model = useModel(props);

  // The key is made of namespace and name, so switching to another release mounts the details anew
  // instead of carrying over state such as the editor's.
  return model ? (
    <Details key={model.id} model={model} {...props} />
  ) : (
    <InfoPanel>
      <Spinner $size="xl" />
    </InfoPanel>
  );
});

export const helmReleasePanelInjectable = getInjectable({
  id: "helm-release-panel",
  injectionToken: detailsPanelPresentationInjectionToken.for(helmReleasePanelKind).for([]),
  instantiate: () => ({ Title, Toolbar, Content }),
});

/**
 * Line breaks and spaces in the notes are kept, as they are plain text laid out by the chart, and
 * long words may break anywhere to fit the panel.
 */
export const releasePanelStylesheet = asStylesheet({
  id: "helm/releases/release-panel",
  css: `
.NotesOfRelease { font-family: var(--font-monospace); white-space: pre-wrap; overflow-wrap: anywhere; }
`,
});
