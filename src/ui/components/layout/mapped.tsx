import { observer } from "mobx-react";
import { Fragment, type ReactNode } from "react";

export type MappedProps<Item> = {
  readonly items: readonly Item[];
  readonly children: (item: Item) => ReactNode;
  /** Shows when there are no items. */
  readonly getPlaceholder?: (() => ReactNode) | undefined;
  /** Stands between two items. */
  readonly getSeparator?: (() => ReactNode) | undefined;
};

const NonObserverMapped = <Item extends { readonly id: string }>({
  items,
  children,
  getPlaceholder,
  getSeparator,
}: MappedProps<Item>) =>
  items.length === 0
    ? getPlaceholder?.()
    : items.map((item, position) => (
        <Fragment key={item.id}>
          {position > 0 && getSeparator?.()}
          {children(item)}
        </Fragment>
      ));

/** `<Mapped items={actions}>{({ label, act }) => <Button label={label} $onClick={act} />}</Mapped>` */
export const Mapped = observer(NonObserverMapped) as typeof NonObserverMapped;
