/*
 * Shows the caller's items below a text field and reports what the user wants done with them:
 * Enter in the field leads to `add`, a click on an item's icon to `remove`. The list itself
 * changes only when the caller's items do. No `value` goes to `Input`, so the field keeps the text
 * being typed and empties itself once it is submitted.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Input } from "./input.tsx";
import type { InputProps } from "./input-props.ts";

export type EditableListProps<Item> = {
  readonly items: readonly Item[];
  /**
   * Gets a text that has passed the validators and is not empty. Duplicates are not held back.
   */
  readonly add: (text: string) => void;
  /**
   * The index tells equal items apart.
   */
  readonly remove: (removed: { readonly index: number; readonly oldItem: Item }) => void;
  readonly placeholder?: string | undefined;
  readonly inputTheme?: InputProps["theme"];
  readonly validators?: InputProps["validators"];
  /**
   * Without it, an item is shown as `String` turns it into text.
   */
  readonly renderItem?: ((item: Item, index: number) => ReactNode) | undefined;
};

const NonObserverEditableList = <Item,>({
  items,
  add,
  remove,
  placeholder = "Add new item...",
  inputTheme = "round",
  validators,
  renderItem = String,
}: EditableListProps<Item>) => (
  <div className="EditableList">
    <Input
      theme={inputTheme}
      placeholder={placeholder}
      validators={validators}
      blurOnEnter={false}
      iconRight={({ isDirty }) => isDirty && <Icon smallest material="keyboard_return" />}
      onSubmit={(text, event) => {
        // With a text, Enter must not submit a form around the list as well. Without one, nothing
        // is added and Enter keeps its usual effect.
        if (text) {
          event.preventDefault();
          add(text);
        }
      }}
    />
    <div className="items">
      {items.map((item, index) => (
        <div key={`${item}${index}`} className="item">
          <div>{renderItem(item, index)}</div>
          <Icon
            small
            material="delete_outline"
            title="Remove"
            onClick={() => remove({ index, oldItem: item })}
          />
        </div>
      ))}
    </div>
  </div>
);

/** Lets the user add and remove texts. The caller keeps them. */
export const EditableList = observer(NonObserverEditableList) as typeof NonObserverEditableList;

/**
 * The container is rendered even without items, and `:not(:empty)` keeps its margin and padding
 * from showing then.
 */
export const editableListStylesheet = asStylesheet({
  id: "ui/components/inputs/editable-list.css",
  css: `
.EditableList {
  > .items:not(:empty) {
    margin-top: 8px;
    padding: 4px 8px;
    border-radius: var(--border-radius);
    background: color-mix(in srgb, var(--halfGray) 20%, transparent);
  }

  .item {
    display: flex;
    align-items: center;
    justify-content: space-between;
    min-height: 28px;
    color: var(--textColorAccent);

    > div {
      width: calc(100% - 29px);
      padding: 0 8px;
      margin-left: -8px;
      overflow-x: auto;
      mask: linear-gradient(to right, transparent, black 8px calc(100% - 8px), transparent);
      scrollbar-width: none;
      white-space: nowrap;
    }
  }
}
`,
});
