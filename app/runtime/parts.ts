// What loads while the shell is starting, all at once.
export { connectGuests } from './bridge/guests'
export { bind, trigger } from './bus'
export { takeOrders } from './control'
export { attach, zuf } from './core'
export { endOnSignals } from './process'
export { attachServices } from './services'
export { offerFileQuestions } from './windows/fileQuestion'
export { activate, followLifeCycle } from './windows/lifecycle'
