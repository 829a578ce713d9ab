/*
 * Builds the details section in which the subjects of a binding are listed, selected and removed,
 * and from which its dialog is opened. The selection is an observable set of subject hashes,
 * shared by the checkboxes, the row clicks and the remove button. Removal asks first, then turns
 * the hashes back into subjects and hands them to `removeSubjects` with the store. The section is
 * generic: tokens, tooltip and dialog hook come from the caller.
 */
import type { Subject } from "kubernetes-types/rbac/v1.d.ts";
import { type ObservableSet, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { type ComponentType, useMemo, useState } from "react";
import type { Alias } from "#core/container/alias.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { toggleIn } from "#core/utilities/collections/sets.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { type Binding, getSubjectHash, removeSubjects } from "#kube/kinds/binding/binding.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { Checkbox } from "#ui/components/inputs/checkbox.tsx";
import { RoundAddButton, RoundRemoveButton } from "#ui/components/table/header-components.tsx";
import { Div } from "#ui/elements/elements.ts";

type Selection = ObservableSet<string>;

const SelectAll = observer(
  ({ subjects, selection }: { subjects: readonly Subject[]; selection: Selection }) => {
    // Comparing sizes is enough as long as the set holds only hashes of listed subjects and no two
    // subjects share one. With two of three selected the box is unchecked, and a click selects all
    // three; the next click clears them.
    const areAllSelected = selection.size === subjects.length;

    return (
      <Checkbox
        aria-label="Select all"
        checked={areAllSelected}
        $onClick={() =>
          runInAction(() => selection.replace(areAllSelected ? [] : subjects.map(getSubjectHash)))
        }
      />
    );
  },
);

/**
 * An observer of its own, so a changed selection redraws the marks and not the columns. It has no
 * click handler: the row toggles its subject in `onRowClick`.
 */
const SelectionMark = observer(
  ({ subject, selection }: { subject: Subject; selection: Selection }) => (
    <Checkbox aria-label="Select" checked={selection.has(getSubjectHash(subject))} />
  ),
);

/**
 * The selection is passed on without being read, so the columns needn't be made anew when it
 * changes.
 */
const getColumns = (
  subjects: readonly Subject[],
  selection: Selection,
  namespace: string | undefined,
  tab: ClusterTab,
) => [
  {
    id: "selection",
    header: () => <SelectAll subjects={subjects} selection={selection} />,
    size: 40,
    enableResizing: false,
    meta: { takeOverControl: true },
    renderValue: (subject: Subject) => <SelectionMark subject={subject} selection={selection} />,
  },
  { id: "kind", header: "Type", size: 120, renderValue: ({ kind }: Subject) => kind },
  {
    id: "name",
    header: "Name",
    size: 120,
    // A subject without a namespace is linked in that of the binding: "web" in a binding of "shop"
    // leads to "web" in "shop". Users and groups stay plain text.
    renderValue: ({ kind, name, namespace: own = namespace }: Subject) =>
      kind === "ServiceAccount" ? toLink("v1", kind, name, tab, own) : name,
  },
  {
    id: "namespace",
    header: "Namespace",
    size: 120,
    // Shows only what the subject itself states, so "-" can stand beside a name whose link uses
    // the namespace of the binding.
    renderValue: ({ namespace: own }: Subject) => own ?? "-",
  },
];

type Options<SomeBinding extends Binding> = {
  readonly storeInjectionToken: InjectionToken<
    MaybePromise<BaseKubeObjectStore<SomeBinding>>,
    StoreParameter
  >;
  /** Where others replace the list. */
  readonly viewInjectionToken: Alias<() => ComponentType<DetailsProps<SomeBinding>>>;
  /**
   * Put in front of the role's name to label the add button, so it has to read well with a name
   * after it.
   */
  readonly addTooltip: string;
  /** Gives what opens the dialog of such bindings. */
  readonly useEdit: (props: DetailsProps<SomeBinding>) => () => unknown;
};

/** Whom a binding gives its role, and a way to take it from them. */
export const getSubjectsSection = <SomeBinding extends Binding>({
  storeInjectionToken,
  viewInjectionToken,
  addTooltip,
  useEdit,
}: Options<SomeBinding>) => {
  // Defined once per call of `getSubjectsSection`, which therefore belongs outside rendering:
  // another call gives another component type, and React would mount it anew and lose the
  // selection.
  const Subjects = observer((props: DetailsProps<SomeBinding>) => {
    const { object, clusterId, tabId } = props;
    const store = useInject(storeInjectionToken, { clusterId }) as BaseKubeObjectStore<SomeBinding>;
    const runConfirmedAction = useInject(runConfirmedActionInjectionToken);
    const edit = useEdit(props);
    // The initializer runs once per mount, so the same set serves all renderings. It is changed in
    // place, hence no setter.
    const [selection] = useState(() => observable.set<string>());
    const subjects = object.getSubjects();
    const columns = useMemo(
      () => getColumns(subjects, selection, object.getNs(), { clusterId, tabId }),
      [subjects, selection, object, clusterId, tabId],
    );

    // Only opens the confirmation; the binding is changed in `run`. The button for it is drawn
    // only while something is selected, so an empty removal isn't offered.
    const remove = () =>
      runConfirmedAction({
        clusterId,
        object,
        labelOk: "Remove",
        isDestructive: true,
        question: () => (
          <>
            Remove selected bindings for <b>{object.getName()}</b>?
          </>
        ),
        // The selection is read when this is called, not when the question is put together.
        // Filtering the subjects gives `removeSubjects` the objects themselves, in the order of
        // the binding.
        run: () =>
          withTryForResult(removeSubjects<SomeBinding>)(
            store,
            object,
            subjects.filter((subject) => selection.has(getSubjectHash(subject))),
          ),
        failure: { action: "remove bindings from", name: object.getName() },
      });

    return (
      <>
        {subjects.length > 0 && (
          <DetailItemTable
            items={subjects}
            columns={columns}
            getRowId={getSubjectHash}
            primaryColumnId="name"
            onRowClick={(subject) =>
              runInAction(() => toggleIn(selection, getSubjectHash(subject)))
            }
          />
        )}
        <Div $flex={{ horizontalAlign: "right", gap: "s" }} $padding="s">
          {selection.size > 0 && (
            <RoundRemoveButton
              label={`Remove selected bindings from ${object.roleRef.name}`}
              $onClick={remove}
            />
          )}
          <RoundAddButton label={`${addTooltip} ${object.roleRef.name}`} $onClick={edit} />
        </Div>
      </>
    );
  });

  // Kubernetes gives an object another resource version at each write, so a changed binding gets
  // another key and starts with an empty selection. After two of three subjects are removed, one
  // row is left and nothing is selected. No hash of a removed subject stays behind, which the
  // comparison of sizes in `SelectAll` relies on.
  return {
    title: "Bindings",
    orderNumber: 10,
    // What was selected of a binding says nothing of what has become of it.
    Component: replaceable(viewInjectionToken, (props) => (
      <Subjects key={props.object.getResourceVersion()} {...props} />
    )),
  };
};
