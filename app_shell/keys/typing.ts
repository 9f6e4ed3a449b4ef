type Held = Pick<KeyboardEvent, 'ctrlKey' | 'altKey' | 'metaKey'>

/** A press such as Alt+F4: the key's own meaning does not apply. */
export const isCombination = ({ ctrlKey, altKey, metaKey }: Held) => ctrlKey || altKey || metaKey

/** A character, such as a code begins with. A key that has none bears a name, such as "Dead" or "Process". */
export const isTyped = (press: Held & Pick<KeyboardEvent, 'key'>) =>
  /^\S$/.test(press.key) && !isCombination(press)

/** Where a key types: boxes to tick and radio buttons are only pressed. */
export const isTextField = (target: EventTarget | null) =>
  target instanceof Element && target.matches('input:not([type=checkbox], [type=radio]), textarea')

/**
 * What Tab has come to has a frame: Enter presses it, and Tab goes on, whatever they do on a view. Who has clicked it
 * sees none, and has gone on to the view.
 */
export const isForButton = ({ key, target }: KeyboardEvent) =>
  /^(Enter|Tab)$/.test(key) && target instanceof Element && target.matches('button:focus-visible')

/**
 * A key that had to wait, for what it is meant for. It still tells when it was pressed: two presses that arrive together
 * would else look like one turn of the wheel.
 */
export const pressedAgain = (press: KeyboardEvent) =>
  Object.defineProperty(new KeyboardEvent(press.type, press), 'timeStamp', {
    value: press.timeStamp,
  })
