import { observer } from "mobx-react";
import { type ReactNode, useEffect, useState } from "react";
import { OnceInView } from "./once-in-view.tsx";

const itemsOfPart = 500;

const TellOnceDrawn = ({ onDrawn }: { readonly onDrawn: () => void }) => {
  useEffect(onDrawn, []);

  return null;
};

type Props<Item> = {
  readonly items: readonly Item[];
  readonly children: (item: Item, index: number) => ReactNode;
};

const NonObserverInParts = <Item,>({ items, children }: Props<Item>) => {
  const [count, setCount] = useState(itemsOfPart);

  return (
    <>
      {items.slice(0, count).map(children)}
      {count < items.length && (
        <OnceInView key={count} style={{ minHeight: 1 }}>
          <TellOnceDrawn onDrawn={() => setCount(count + itemsOfPart)} />
        </OnceInView>
      )}
    </>
  );
};

/**
 * Draws the beginning of a long list, and more of it as the user comes near the end. An object of 1 MB can have 60,000
 * entries, which would freeze the window: `<InParts items={names}>{(name) => <Entry key={name} name={name} />}</InParts>`
 */
export const InParts = observer(NonObserverInParts) as typeof NonObserverInParts;
