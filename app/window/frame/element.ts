export { element, icon } from '../../shell/page/element';
