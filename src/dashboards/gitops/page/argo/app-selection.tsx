/*
 * Shows a dialog in which applications are ticked and then handed to a callback. The selection is
 * a set of keys kept apart from the filter text, so filtering changes which rows are shown but not
 * what is chosen. Quick selects replace the whole set, a click on a row toggles one key, and
 * confirming turns the keys back into applications. The modal kind near the end ties the component
 * to the opener that other code injects, and the opener's input becomes the component's props.
 */
import { isEqual } from "es-toolkit";
import { type ComponentType, type ReactNode, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import type { Application } from "#kube/kinds/argo/argo-cd.ts";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { FilterChip } from "#ui/components/filters/filter-chip.tsx";
import { SearchInput } from "#ui/components/filters/search-input.tsx";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { type Place, PlaceLine } from "#ui/components/modals/place.tsx";
import { useVirtualizerInjectionToken } from "#ui/components/virtual-lists/contracts.ts";
import { ClickableDiv, Div, Span } from "#ui/elements/elements.ts";

type ArgoAppSelectionProps<OptionProps extends object = object> = {
  readonly title: string;
  readonly place?: Place | undefined;
  /** In the order in which they are shown. */
  readonly apps: readonly Application[];
  /** The text of the button, for a number of chosen applications. */
  readonly confirmLabel: (count: number) => string;
  /**
   * The result is ignored: the dialog closes without waiting for a promise that this returns.
   */
  readonly onConfirm: (apps: readonly Application[]) => unknown;
  readonly emitEvent?:
    | ((event: string, parameters?: Readonly<Record<string, unknown>>) => void)
    | undefined;
  /** Stands below the list. */
  readonly OptionRow?: ComponentType<OptionProps> | undefined;
  /**
   * Passed on to `OptionRow` as they are. The dialog doesn't read them, so a choice made there has
   * to live in something the caller holds, such as an observable.
   */
  readonly optionRowProps?: OptionProps | undefined;
};

/** Applications of several namespaces may share a name. */
const getKey = (app: Application) => app.getScopedName();

/**
 * In pixels. It is both the virtualizer's estimate and the real height of a row, and rows aren't
 * measured, so the two have to stay equal or rows overlap or leave gaps. The listbox height counts
 * 2.25rem per application, which is the same 36 pixels at a root font size of 16.
 */
const rowHeight = 36;

const AppRows = ({
  apps,
  selected,
  onToggle,
}: {
  readonly apps: readonly Application[];
  readonly selected: ReadonlySet<string>;
  readonly onToggle: (key: string) => void;
}) => {
  const list = useRef<HTMLDivElement>(null);
  const virtualizer = useInject(useVirtualizerInjectionToken)({
    count: apps.length,
    // The scrolling element is the listbox around this list, not the list itself. It is null until
    // the list is mounted.
    getScrollElement: () => list.current?.parentElement ?? null,
    estimateSize: () => rowHeight,
    overscan: 10,
  });

  // The outer box is as high as all rows together, which gives the scrollbar its right length,
  // while only the rows in or near view are rendered, each placed absolutely at its `start`. With
  // 100 applications the box is 3600 pixels high.
  return (
    <Div $ref={list} $relative $style={{ height: virtualizer.getTotalSize() }}>
      {virtualizer.getVirtualItems().map(({ index, start }) => {
        // The indexes come from a `count` of `apps.length`, so there is an application at each of
        // them.
        const app = apps[index] as Application;
        const key = getKey(app);

        return (
          <ClickableDiv
            key={key}
            role="option"
            aria-selected={selected.has(key)}
            $absolute
            $width="full"
            $flex={{ gap: "s", verticalAlign: "center" }}
            $padding={{ horizontal: "s" }}
            $backgroundColor={{ hover: "optionHover" }}
            $style={{ top: start, height: rowHeight }}
            $onClick={() => onToggle(key)}
          >
            <Checkbox checked={selected.has(key)} tabIndex={-1} aria-hidden />
            <Span $flexChild="shrinkable" $font={{ textOverflow: "ellipsis" }}>
              {app.getName()}{" "}
              <Span $color="textMuted" $font={{ size: "xs" }}>
                {app.getNs()}
              </Span>
            </Span>
            <StatusText status={app.getSyncStatus() ?? "Unknown"} />
            <StatusText status={app.getHealthStatus() ?? "Unknown"} />
          </ClickableDiv>
        );
      })}
    </Div>
  );
};

/** Lets the user choose the applications that something is done with. */
export const ArgoAppSelection = ({
  title,
  place,
  apps,
  confirmLabel,
  onConfirm,
  emitEvent,
  OptionRow,
  optionRowProps = {},
}: ArgoAppSelectionProps) => {
  const close = useRespondFromModal(argoAppSelectionModalKind);
  const all = apps.map(getKey);
  const outOfSync = apps.filter((app) => app.isOutOfSync()).map(getKey);
  // Only the first render uses this start value. If `apps` changes later, the selection stays as
  // it is.
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set(outOfSync));
  const [text, setText] = useState("");
  const wanted = text.trim().toLowerCase();
  // Looks at the name only, not the namespace. Blank text is trimmed to nothing, which is part of
  // any name, so all applications are listed then.
  const listed = apps.filter((app) => app.getName().toLowerCase().includes(wanted));

  // The keys come from all applications, not from the listed ones, so "all" also chooses what the
  // filter hides. A chip is active when its keys equal the selection. "all" and "out of sync" are
  // not active while they have no keys, so an empty selection marks only "none". If all
  // applications are out of sync, both of the first two can be active at once.
  const quickSelects = [
    { id: "all", label: "all", keys: all },
    { id: "out-of-sync", label: "out of sync", keys: outOfSync },
    { id: "none", label: "none", keys: [] },
  ];

  const toggle = (key: string) => {
    // Works on a copy: React compares state by identity, so changing the current set in place
    // would not render anew.
    const next = new Set(selected);
    toggleIn(next, key);
    setSelected(next);
    // Reads the copy, as `selected` still holds the old set until the next render. The count
    // includes hidden applications.
    emitEvent?.("app-toggled", { checked: next.has(key), selectedCount: next.size });
  };

  // For leaving without confirming. The confirm button calls `close` directly, so "closed" is not
  // emitted after a confirmation.
  const turnAway = () => {
    emitEvent?.("closed");
    close();
  };

  // The listbox takes its height from `apps.length` and not from the filtered list, so it doesn't
  // jump while the user types. Three applications give 3 × 2.25 + 0.5 = 7.25rem, limited to 45% of
  // the window's height and never below 44 pixels.
  return (
    <TitledModal
      title={title}
      width={75}
      onClose={turnAway}
      action={
        <PrimaryButton
          $enabled={selected.size > 0}
          $onClick={() => {
            // Filtering `apps` gives the callback applications instead of keys, in the order shown
            // and not in the order of the clicks. If the callback throws at once, the dialog stays
            // open, since `close` comes after it.
            onConfirm(apps.filter((app) => selected.has(getKey(app))));
            close();
          }}
        >
          {confirmLabel(selected.size)}
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "s" }}
      $padding="m"
    >
      {place && <PlaceLine {...place} />}
      <Div $flex={{ gap: "xs", verticalAlign: "center" }} $flexChild="fixed">
        <SearchInput
          autoFocus
          value={text}
          onChange={setText}
          placeholder="Filter by name…"
          $flexChild
        />
        {quickSelects.map(({ id, label, keys }) => (
          <FilterChip
            key={id}
            active={(id === "none" || keys.length > 0) && isEqual(new Set(keys), new Set(selected))}
            $onClick={() => {
              setSelected(new Set(keys));
              emitEvent?.("quick-select", { quickSelect: id });
            }}
          >
            {label}
          </FilterChip>
        ))}
      </Div>
      <Div
        role="listbox"
        aria-multiselectable
        aria-label={title}
        $flexChild="fixed"
        $overflow={{ y: "auto" }}
        $border={{ width: "xxs", radius: "m", color: "borderPrimary" }}
        $style={{ height: `min(45vh, calc(2.25rem * ${apps.length} + 0.5rem))`, minHeight: 44 }}
      >
        {listed.length === 0 ? (
          <Div $padding="s" $color="textMuted">
            No applications match the filter.
          </Div>
        ) : (
          <AppRows apps={listed} selected={selected} onToggle={toggle} />
        )}
      </Div>
      {OptionRow && (
        <Div
          $flexChild="fixed"
          $padding={{ top: "s" }}
          $border={{ top: { width: "xxs", color: "grey60" } }}
        >
          <OptionRow {...optionRowProps} />
        </Div>
      )}
    </TitledModal>
  );
};

type Input = [selection: ArgoAppSelectionProps];

/**
 * The component responds through this kind, and both the modal and its opener are made from it, so
 * the three have to share it.
 */
const argoAppSelectionModalKind = getModalKind<Input>()("argo-app-selection");

export const argoAppSelectionModal = getModalInjectableBunch({
  kind: argoAppSelectionModalKind,
  // The input is a tuple with a single entry, the object given to the opener, and it is spread
  // into props.
  Component: ({ input: [selection] }: ModalProps<Input>): ReactNode => (
    <ArgoAppSelection {...selection} />
  ),
  onClose: () => undefined,
});

export const openArgoAppSelectionInjectable = getModalOpenerInjectable(argoAppSelectionModalKind);
