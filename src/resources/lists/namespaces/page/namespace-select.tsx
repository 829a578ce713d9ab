/*
 * Offers the namespaces of a cluster in a select, with the name as both value and label. It
 * follows the injected list as an observer and passes all other props on to `Select`.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { allNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import type { SelectOption } from "#ui/components/select/options.ts";
import { Select, type SelectProps } from "#ui/components/select/select.tsx";

type Props<IsMulti extends boolean> = Omit<
  SelectProps<SelectOption<string>, IsMulti>,
  "options"
> & {
  readonly clusterId: string;
  /**
   * Without it, the names keep the order in which they are injected.
   */
  readonly sort?: ((one: string, other: string) => number) | undefined;
};

/** Asks for a namespace of a cluster, or for several. */
export const NamespaceSelect = observer(
  <IsMulti extends boolean = false>({ clusterId, sort, ...props }: Props<IsMulti>) => {
    const namespaces = useInject(allNamespacesInjectionToken, clusterId).get();
    // `toSorted` makes a copy, because the injected array is shared with others.
    const names = sort ? namespaces.toSorted(sort) : namespaces;

    return <Select {...props} options={names.map((name) => ({ value: name, label: name }))} />;
  },
) as <IsMulti extends boolean = false>(props: Props<IsMulti>) => ReactNode;
