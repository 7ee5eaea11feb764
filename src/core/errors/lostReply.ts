export { unlessDone } from '../async/unlessDone'
