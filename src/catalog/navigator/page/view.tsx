import { observer } from "mobx-react";
import { useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { Tree } from "#ui/components/tree/tree.tsx";
import { mainViewLeftItemInjectionToken } from "#workspace/main-view/contracts.ts";
import { NavigatorNodeContent, NavigatorRow } from "./rows/row.tsx";
import { keepBranchesLoadingInjectable, navigatorTreeInjectable } from "./tree.ts";

const rowHeight = 24;
const indentStep = 12;
const overscan = 10;

/** Until the box has been measured. */
const initialSize = { width: 120, height: 540 };

const NavigatorTree = () => {
  const tree = useInject(navigatorTreeInjectable);
  const box = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState(initialSize);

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

  return (
    <div ref={box} className="NavigatorTree" data-testid="entities-tree-view">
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

const Navigator = observer(() => {
  const keepBranchesLoading = useInject(keepBranchesLoadingInjectable);
  useEffect(() => keepBranchesLoading(), [keepBranchesLoading]);

  return (
    <KeyboardMouseShortcutScope id="navigator">
      <nav className="Navigator" aria-label="Navigator">
        <NavigatorTree />
      </nav>
    </KeyboardMouseShortcutScope>
  );
});

export const navigatorInMainViewInjectable = getInjectable({
  id: "navigator-in-main-view",
  injectionToken: mainViewLeftItemInjectionToken,
  instantiate: () => ({ id: "navigator", Component: Navigator }),
});

export const navigatorStylesheet = asStylesheet({
  id: "catalog/navigator",
  css: `
.Navigator {
  display: flex;
  flex: 1;
  flex-direction: column;
  min-height: 0;
}

.NavigatorTree {
  flex: 1;
  position: relative;
  min-height: 0;
}
`,
});
