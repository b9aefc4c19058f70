import type { HostAction } from '../HostApi';
import type { ActionStep } from './ActionStep';
import { PropertyChange } from './PropertyChange';
import { StepList } from './StepList';

/** Makes a fresh run of an action; a type that nobody knows takes its time and changes nothing. */
export function makeStep({ description }: HostAction): ActionStep {
  const { type, actions = [], duration = 0 } = description;
  if (type === 'group' || type === 'sequence')
    return new StepList(actions.map(makeStep), type === 'sequence');
  return PropertyChange.make(description) ?? { properties: 0, duration, play() {} };
}
