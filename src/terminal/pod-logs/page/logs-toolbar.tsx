/*
 * Draws the controls above the logs: selectors for pods and containers, the search field, toggles
 * for times and wrapping, a download button and items contributed from elsewhere. The selectors
 * hold no state of their own. They mark their options by asking the log sources and hand each new
 * choice back to them. The search field works in the same way on the search model, and tells the
 * tab after each step so that it can scroll. Downloading waits for the older lines before it saves
 * the list that the tab shows.
 */
import { observer } from "mobx-react";
import { useUnmovedContributions } from "#core/container/components/use-contributions.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { isEnabled } from "#core/utilities/contributions/contributions.ts";
import { onEnter } from "#core/utilities/page/keyboard.ts";
import { DownloadIcon, ScheduleIcon, WrapTextIcon } from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  FilterOrSearchToggle,
  RegExpEnabledToggle,
  SearchNavigation,
  StrictCaseToggle,
} from "#ui/components/search-bar/search-controls.tsx";
import { SearchInputContainer } from "#ui/components/search-bar/search-input-container.tsx";
import {
  allSelectedOptionValue,
  type OptionGroup,
  type SelectOption,
} from "#ui/components/select/options.ts";
import {
  Toolbar,
  ToolbarDivider,
  ToolbarItems,
  ToolbarResizableSeparator,
} from "#ui/components/toolbar/toolbar.tsx";
import { ToolbarButton, ToolbarToggleButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { ToolbarMultiSelect } from "#ui/components/toolbar/toolbar-selects.tsx";
import { Span } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import type { DockTabProps } from "#workspace/dock/contracts.ts";
import { logsToolbarItemInjectionToken } from "../contracts.ts";
import { formatLine } from "../format-line.ts";
import type { LogSearchModel } from "./log-search.ts";
import type { LogSources } from "./log-sources.ts";
import { saveLogInjectable } from "./save-log.ts";
import { logOptionsInjectable, logsTabData } from "./tab-data.ts";

/** The name of the search field, for shortcuts. */
export const logSearchInputId = "log-search-input";

/**
 * Offers the pods by id, since that is what the sources store, and shows their names.
 */
const PodSelector = observer(({ sources }: { readonly sources: LogSources }) => {
  const pods = sources.pods.get();
  // Comparing counts is enough, since the selected pods are taken from these same pods. It also
  // holds after a choice of vanished pods has fallen back to all, and when there are no pods, as 0
  // equals 0.
  const areAllSelected = sources.selectedPods.get().length === pods.length;

  return (
    <ToolbarMultiSelect
      id="log-resource-pod-multi-selector-input"
      aria-label="Pods"
      placeholder="Select Pods"
      menuPlacement="top"
      options={[
        {
          value: allSelectedOptionValue,
          label: "All Pods",
          pinned: true,
          isSelected: areAllSelected,
        },
        ...pods.map((pod) => ({
          value: pod.getId(),
          label: pod.getName(),
          isSelected: sources.isPodSelected(pod.getId()),
        })),
      ]}
      onChange={(selected) => sources.selectPods(selected.map(({ value }) => value))}
    />
  );
});

/**
 * Offers names only while a single pod is selected. With several, both lists are empty and "All
 * Containers" is the one option left.
 */
const ContainerSelector = observer(({ sources }: { readonly sources: LogSources }) => {
  const { containers, initContainers } = sources.containers.get();
  const toOptions = (names: readonly string[]): readonly SelectOption<string>[] =>
    names.map((name) => ({
      value: name,
      label: name,
      isSelected: sources.isContainerSelected(name),
    }));
  // Marked when each name on offer is selected, whether by the value for all or one by one. On
  // empty lists "every" is true, so it is also marked while several pods are selected.
  const all = {
    value: allSelectedOptionValue,
    label: "All Containers",
    pinned: true,
    isSelected: [...containers, ...initContainers].every(sources.isContainerSelected),
  };
  // Labelled groups appear only if there are init containers to tell apart. Otherwise a single
  // group without a label holds "All Containers" and the names.
  const options: readonly OptionGroup<SelectOption<string>>[] =
    initContainers.length > 0
      ? [
          { options: [all] },
          { label: "Containers", options: toOptions(containers) },
          { label: "Init Containers", options: toOptions(initContainers) },
        ]
      : [{ options: [all, ...toOptions(containers)] }];

  return (
    <ToolbarMultiSelect
      id="container-selector-input"
      aria-label="Containers"
      placeholder="Select Containers"
      menuPlacement="top"
      options={options}
      onChange={(selected) => sources.selectContainers(selected.map(({ value }) => value))}
    />
  );
});

/**
 * The field, its toggles and the arrows all act on one search model. The arrows and the count show
 * only once there is text to search for.
 */
const LogSearchInput = observer(
  ({
    search,
    isIncomplete,
    onGo,
  }: {
    readonly search: LogSearchModel;
    /**
     * True while older lines are loading, when the number of matches may still grow.
     */
    readonly isIncomplete: boolean;
    /**
     * Called after the active match has moved, so it may read the new one from the model.
     */
    readonly onGo: () => void;
  }) => {
    // The order matters: the callback scrolls to whatever match is active, so calling it first
    // would scroll to the previous one. Enter and the next arrow step by 1, the other arrow by -1.
    const go = (step: 1 | -1) => {
      search.go(step);
      onGo();
    };

    return (
      <SearchInputContainer
        focusableId={logSearchInputId}
        placeholder="Search in logs"
        searchText={search.text}
        regExp={search.regExp}
        toolbar={
          <>
            <FilterOrSearchToggle state={search.isFilter} />
            <StrictCaseToggle state={search.strictCase} />
            <RegExpEnabledToggle state={search.regExp} />
          </>
        }
        navigation={
          <SearchNavigation
            isShown={search.text.get() !== ""}
            searchResultCount={search.resultCount.get()}
            isIncomplete={isIncomplete}
            searchResultActiveIndex={search.activeIndex.get()}
            onNextSearchResult={() => go(1)}
            onPrevSearchResult={() => go(-1)}
          />
        }
        onKeyUp={onEnter(() => go(1))}
      />
    );
  },
);

/** The toolbar above the logs of a tab. */
export const LogsToolbar = observer(
  ({ tab, onSearch }: { readonly tab: DockTabProps; readonly onSearch: () => void }) => {
    const { staticData, sources, search, format, areOlderLoading, loadOlder } = useInject(
      logsTabData.data,
      tab,
    );
    const saveLog = useInject(saveLogInjectable);
    const { showsTimestamps, wrapsLines } = useInject(logOptionsInjectable);
    const [items, handlers] = useUnmovedContributions(logsToolbarItemInjectionToken);

    // Older lines are loaded first, or the file would begin where the first reading did. The text
    // is passed as a function that reads the lines and the format when it is called, so lines that
    // come while the user picks a place are saved too. Each line ends with a line break, the last
    // one included. A tab for "web" suggests "web.log".
    const save = async () => {
      await loadOlder();
      await saveLog(`${staticData.podsFor.ref.name}.log`, () =>
        search.lines
          .get()
          .map((line) => `${formatLine(line, format.get()).formattedMessage}\n`)
          .join(""),
      );
    };

    // A tab for a single pod has no pod selector, as there is nothing to choose between. Each
    // contributed item sits in an error boundary of its own, so one that throws while rendering
    // does not take the rest of the toolbar with it.
    return (
      <Toolbar {...handlers}>
        <ToolbarItems>
          {staticData.podsFor.kind === "owned" && <PodSelector sources={sources} />}
          <ContainerSelector sources={sources} />
          <ToolbarDivider />
          <LogSearchInput search={search} isIncomplete={areOlderLoading.get()} onGo={onSearch} />
          <ToolbarResizableSeparator />
          {areOlderLoading.get() && (
            <Span $font={{ size: "xs", noWrap: true }} role="status">
              <Spinner $size="s" /> Older lines
            </Span>
          )}
          <ToolbarToggleButton
            Icon={ScheduleIcon}
            active={showsTimestamps.get()}
            $tooltip="Show times"
            aria-label="Show times"
            $onClick={showsTimestamps.toggle}
          />
          <ToolbarToggleButton
            Icon={WrapTextIcon}
            active={wrapsLines.get()}
            $tooltip="Wrap lines"
            aria-label="Wrap lines"
            $onClick={wrapsLines.toggle}
          />
          <ToolbarButton
            Icon={DownloadIcon}
            $tooltip="Download what is shown"
            aria-label="Download what is shown"
            $onClick={save}
          />
          {items.filter(isEnabled).map(({ id, Component }) => (
            <ContributionErrorBoundary
              key={id}
              surface="logs-toolbar-item"
              id={id}
              Contribution={Component}
              contributionProps={tab}
            />
          ))}
        </ToolbarItems>
      </Toolbar>
    );
  },
);
