/*
 * Puts the navigator into the left side of the main view: toolbar, search text and tree, together
 * with their styles. The tree, its keys and the search are shared injectables, so the components
 * here pass them on and hold just the measured size of the box as state. While the navigator is
 * mounted, its effects keep the branches loading and handle entities that go away. A search shows
 * over the toolbar until a click in the tree, or the focus leaving it, ends it.
 */
import { observer } from "mobx-react";
import { useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { SearchIcon } from "#ui/components/icons/named-icons.tsx";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { Tree } from "#ui/components/tree/tree.tsx";
import { mainViewLeftItemInjectionToken } from "#workspace/main-view/contracts.ts";
import { partOfWindow } from "#workspace/window-root/contracts.ts";
import { leaveGoneEntitiesInjectable } from "./drilling.ts";
import { navigatorKeysInjectable } from "./keys.ts";
import { indentStep, NavigatorNodeContent, NavigatorRow } from "./rows/row.tsx";
import { navigatorSearchInjectable } from "./search.ts";
import { NavigatorToolbar } from "./toolbar.tsx";
import { keepBranchesLoadingInjectable, navigatorTreeInjectable } from "./tree.ts";

const rowHeight = 24;
const overscan = 5;

/** Until the box has been measured. */
const initialSize = { width: 120, height: 540 };

/**
 * The tree gets its width and height as numbers, so the box around it is measured and the result
 * handed down. This component is no observer: it reads nothing observable itself, and passes the
 * tree on as an object.
 */
const NavigatorTree = () => {
  const tree = useInject(navigatorTreeInjectable);
  const onKeyDown = useInject(navigatorKeysInjectable);
  const { end: endSearch } = useInject(navigatorSearchInjectable);
  const box = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState(initialSize);

  // The observer reports once when it starts to observe and then at each change of size, so the
  // initial size lasts only until the first report. The empty dependency list keeps one observer
  // for the life of the component.
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      if (entry) {
        setSize({ width: entry.contentRect.width, height: entry.contentRect.height });
      }
    });

    if (box.current) {
      observer.observe(box.current);
    }

    return () => observer.disconnect();
  }, []);

  // The inner div is positioned absolutely so that its fixed size does not count towards that of
  // the measured box. Otherwise the box could not shrink below the last size it was given. In
  // React, blur bubbles, so it arrives here also when the focus moves between elements inside. The
  // search goes on then, and ends if the focus goes elsewhere or nowhere, where relatedTarget is
  // null.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the tree in it has the focus
    <div
      ref={box}
      className="NavigatorTree"
      data-testid="entities-tree-view"
      onKeyDown={onKeyDown}
      onClick={endSearch}
      onBlur={({ currentTarget, relatedTarget }) =>
        currentTarget.contains(relatedTarget) || endSearch()
      }
    >
      <KeyboardMouseShortcutScope id="navigator-tree">
        <div style={{ position: "absolute", ...size }}>
          <Tree
            tree={tree}
            {...size}
            rowHeight={rowHeight}
            indentStep={indentStep}
            overscan={overscan}
            Row={NavigatorRow}
            Node={NavigatorNodeContent}
          />
        </div>
      </KeyboardMouseShortcutScope>
    </div>
  );
};

/** What the user has typed to find a row. */
const SearchText = observer(() => {
  const { text, matches } = useInject(navigatorSearchInjectable);

  // An empty text renders nothing. The text is not trimmed here, unlike in the search: a single
  // space shows the bar with "not found", as it has no matches.
  return (
    text.get() && (
      <div className="NavigatorSearch" role="status">
        <SearchIcon $size="m" />
        <span className="text">{text.get()}</span>
        <small>{matches.get().length || "not found"}</small>
      </div>
    )
  );
});

const Navigator = () => {
  const keepBranchesLoading = useInject(keepBranchesLoadingInjectable);
  const leaveGoneEntities = useInject(leaveGoneEntitiesInjectable);
  // The disposer that keepBranchesLoading gives is returned to React, which calls it on unmount.
  // Without the return, the autorun would go on after the navigator is gone.
  useEffect(() => keepBranchesLoading(), [keepBranchesLoading]);
  useEffect(() => leaveGoneEntities(), [leaveGoneEntities]);

  return (
    <KeyboardMouseShortcutScope id="navigator">
      <nav className="Navigator" aria-label="Navigator" {...partOfWindow}>
        <NavigatorToolbar />
        <SearchText />
        <NavigatorTree />
      </nav>
    </KeyboardMouseShortcutScope>
  );
};

export const navigatorInMainViewInjectable = getInjectable({
  id: "navigator-in-main-view",
  injectionToken: mainViewLeftItemInjectionToken,
  instantiate: () => ({ id: "navigator", Component: Navigator }),
});

/**
 * The search bar is placed against .Navigator, which needs its relative position for that, and
 * shares the height variable with the toolbar that it covers.
 */
export const navigatorStylesheet = asStylesheet({
  id: "catalog/navigator",
  css: `
.Navigator {
  display: flex;
  flex: 1;
  position: relative;
  flex-direction: column;
  min-height: 0;
}

.NavigatorToolbar {
  display: flex;
  flex: none;
  align-items: center;
  gap: 4px;
  height: var(--navigator-tabs-height);
  padding: 0 8px;
  border-bottom: 1px solid var(--borderColor);

  > .drillDownMenu { flex: 1; min-width: 0; }
  > .icons { display: flex; gap: 4px; }
}

.NavigatorTree {
  flex: 1;
  position: relative;
  min-height: 0;
}

/* Covers the toolbar, so that nothing moves. */
.NavigatorSearch {
  display: flex;
  align-items: center;
  gap: 8px;
  position: absolute;
  inset: 0 0 auto;
  height: var(--navigator-tabs-height);
  padding: 0 16px;
  background: var(--sidebarBackground);
  box-shadow: inset 0 -2px var(--primary);
  white-space: pre;

  > .text { flex: 1; overflow: hidden; text-overflow: ellipsis; }
  > small { color: var(--textColorSecondary); }
}
`,
});
