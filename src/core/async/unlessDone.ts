export { unlessDone } from '../errors/lostReply'
