import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Tab, TabClose, type TabProps } from "./tabs.tsx";

export type ClosableTabProps = TabProps & {
  readonly onClose: () => unknown;
  /** Shows a spinner in the place of the close button. Such a tab can't be closed. */
  readonly isBusy?: boolean;
  /** The line above it while the user is in its host, as a colour of CSS. */
  readonly lineColor?: string | undefined;
  readonly children: ReactNode;
};

/** A tab in a row that the user opens and closes tabs in. Around the row and its content is a `.TabHost`. */
export const ClosableTab = ({
  onClose,
  isBusy = false,
  lineColor,
  $className,
  children,
  style,
  ...props
}: ClosableTabProps) => {
  const isMac = useInject(isMacInjectable);

  return (
    <Tab
      $height="4xl"
      $padding={{ left: "s", right: "xxs" }}
      $onMiddleClick={() => isBusy || onClose()}
      {...props}
      $className={["ClosableTab", $className]}
      style={{ ...style, ...(lineColor && ({ "--tab-line-color": lineColor } as object)) }}
    >
      <div className="title">{children}</div>
      {isBusy ? (
        <Spinner $size="s" $margin="xxs" />
      ) : (
        <TabClose
          aria-label="Close"
          $tooltip={`Close ${isMac ? "⌘" : "Ctrl"}+W`}
          $cursor="pointer"
          onClick={(event) => {
            event.stopPropagation();
            onClose();
          }}
          // The focus stays where it is.
          onMouseDown={(event) => event.preventDefault()}
        />
      )}
    </Tab>
  );
};

export const closableTabStylesheet = asStylesheet({
  id: "ui/components/tabs/closable-tab.css",
  css: `
.ClosableTab {
  flex: 0 1 auto;
  /* In a narrow group, its buttons need the rest. */
  min-width: min(184px, 100cqi - 72px);
  /* Never so narrow that a tab's place, behind the name of its page, is down to a letter. */
  min-width: calc-size(max-content, min(clamp(184px, size, 240px), 100cqi - 72px));
  max-width: 360px;
  border-top: 2px solid transparent;
  border-right: 1px solid var(--borderFaintColor);
  border-bottom: 1px solid var(--borderColor);
  outline-offset: -2px;

  &[aria-selected="true"] { border-bottom-color: transparent; }

  > .title {
    display: flex;
    flex: 1;
    align-items: center;
    min-width: 0;
    overflow: hidden;
    white-space: nowrap;
    text-overflow: ellipsis;
  }

  > [role="button"] { opacity: 0; }
  &:is(:hover, :focus-within, [aria-selected="true"]) > [role="button"] { opacity: 1; }
}

.TabHost:focus-within .ClosableTab[aria-selected="true"] {
  border-top-color: var(--tab-line-color, transparent);
}
`,
});
