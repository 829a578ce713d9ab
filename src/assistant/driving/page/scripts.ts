// These run in the driven window, in a world of its own where nothing of ours is. They cross to it as their own
// text, so they use nothing from outside, and give no function a name: the build would wrap it in a call to a helper
// that the other world doesn't have. What they are given is data.

export type Search = {
  readonly selector?: string | undefined;
  readonly text?: string | undefined;
};

export type Found = {
  readonly tag: string;
  readonly text: string;
  /** The middle of it. */
  readonly x: number;
  readonly y: number;
  readonly rectangle: {
    readonly x: number;
    readonly y: number;
    readonly width: number;
    readonly height: number;
  };
  /** What would take a click there instead. */
  readonly coveredBy?: { readonly tag: string; readonly text: string };
};

/** Finds the first element that the user sees, and brings it into view. */
export const findElement = (
  { selector, text }: Search,
  isToBeShown: boolean,
): Found | undefined => {
  const controls =
    "a, button, input, select, textarea, label, summary, [role=button], [role=tab], [role=menuitem], [role=option], [role=treeitem], [role=link], [role=switch], [role=checkbox], [tabindex]";
  const wanted = text?.replace(/\s+/g, " ").trim();
  const letters = wanted?.replace(/\s+/g, "").toLowerCase() ?? "";

  const matches = Array.from(document.querySelectorAll<HTMLElement>(selector ?? "body *")).filter(
    (element) => {
      // The driver's own traces, and terminals, where his own words may stand.
      if (element.closest("[data-ai-tool-driving], .xterm")) {
        return false;
      }

      if (wanted !== undefined) {
        const written = (element.textContent ?? "").replace(/\s+/g, "").toLowerCase();

        // Reading what is shown takes the browser long.
        if (written && (written.length > letters.length + 200 || !written.includes(letters))) {
          return false;
        }

        const shown =
          // biome-ignore lint/performance/useDomNodeTextContent: what is shown counts
          element.innerText ||
          element.getAttribute("aria-label") ||
          element.getAttribute("placeholder");

        if (shown?.replace(/\s+/g, " ").trim() !== wanted) {
          return false;
        }
      }

      const { width, height } = element.getBoundingClientRect();

      return (
        width > 0 &&
        height > 0 &&
        element.checkVisibility({ visibilityProperty: true, opacityProperty: true })
      );
    },
  );

  // A text is clicked where it stands: in the middle of what is around it there may be something else.
  const innermost = matches.filter(
    (match) => !matches.some((other) => other !== match && match.contains(other)),
  );
  const element =
    selector === undefined
      ? (innermost.find((match) => match.closest(controls)) ?? innermost[0])
      : matches[0];

  if (!element) {
    return undefined;
  }

  if (isToBeShown) {
    (element as HTMLElement & { scrollIntoViewIfNeeded: () => void }).scrollIntoViewIfNeeded();
  }

  const { x, y, width, height } = element.getBoundingClientRect();
  const middle = { x: x + width / 2, y: y + height / 2 };
  const top = document
    .elementsFromPoint(middle.x, middle.y)
    .find((other) => !other.closest("[data-ai-tool-driving]"));
  let isCovered = !top;

  // Parts of one component may lie above each other, and take each other's clicks. What floats above the rest doesn't,
  // as a menu, nor what has a document of its own.
  for (let node = top; node && !node.contains(element) && !element.contains(node); ) {
    isCovered ||=
      node.localName.includes("-") ||
      ["absolute", "fixed", "sticky"].includes(getComputedStyle(node).position);
    node = node.parentElement ?? undefined;
  }

  return {
    tag: element.localName,
    text: (element.textContent ?? "").slice(0, 200),
    ...middle,
    rectangle: { x, y, width, height },
    ...(isCovered && {
      coveredBy: {
        tag: top?.localName ?? "the edge of the window",
        text: (top?.textContent ?? "").slice(0, 100),
      },
    }),
  };
};

/** The texts that the user can read in the window, line by line as they stand there. */
export const readScreen = (selector: string | undefined): string | undefined => {
  const root = document.querySelector<HTMLElement>(selector ?? "body");
  const leftOut = Array.from(
    document.querySelectorAll<HTMLElement>("[data-ai-tool-driving], .xterm"),
    (element) => ({ element, visibility: element.style.visibility }),
  );

  // What is hidden isn't read. Nobody sees it hidden, since it isn't drawn meanwhile.
  for (const { element } of leftOut) {
    element.style.visibility = "hidden";
  }

  // biome-ignore lint/performance/useDomNodeTextContent: what is shown counts
  const text = root?.innerText;

  for (const { element, visibility } of leftOut) {
    element.style.visibility = visibility;
  }

  return text?.replace(/\s*\n\s*/g, "\n").trim();
};

/** Waits until the driver's own indicator is out of the way, as far as it is there. */
export const isOutOfTheWay = (attribute: string): Promise<boolean> =>
  new Promise((resolve) => {
    const end = performance.now() + 1000;
    const timer = setInterval(() => {
      const isOut = Array.from(document.querySelectorAll("[data-ai-tool-driving]")).every((part) =>
        part.hasAttribute(attribute),
      );

      if (isOut || performance.now() > end) {
        clearInterval(timer);
        resolve(isOut);
      }
    }, 5);
  });

/** Whether what is typed goes anywhere. */
export const takesText = (): boolean => {
  const { activeElement } = document;

  return (
    activeElement instanceof HTMLElement &&
    (activeElement.isContentEditable || activeElement.matches("input, textarea, [role=textbox]"))
  );
};
