// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Shares a steady stream of VORN among all who stake. Anybody may set its terms, as a test does.
contract VornStaking {
    struct Account {
        uint256 staked;
        uint256 reward;
        uint256 accPaid;
        uint256 minimum;
        uint256 interval;
        uint256 compoundedAt;
        bool isAutomatic;
    }

    uint256 private constant SCALE = 1e30;

    Token public vornToken;
    address public keeper;
    /// Raw VORN a second, for all together.
    uint256 public rewardRate;
    bool public paused;
    uint256 public totalStaked;
    uint256 private acc;
    uint256 private updatedAt;
    mapping(address => Account) private accounts;

    event Staked(address indexed owner, uint256 amount);
    event Withdrawn(address indexed owner, uint256 amount);
    event RewardPaid(address indexed owner, uint256 amount);
    event Compounded(address indexed owner, uint256 amount);
    event AutoCompoundChanged(address indexed owner, bool isAutomatic, uint256 minimum, uint256 interval);

    constructor(Token vornToken_, address keeper_, uint256 rewardRate_) {
        vornToken = vornToken_;
        keeper = keeper_;
        rewardRate = rewardRate_;
        updatedAt = block.timestamp;
    }

    modifier settled(address owner) {
        acc = currentAcc();
        updatedAt = block.timestamp;
        Account storage account = accounts[owner];
        account.reward += (account.staked * (acc - account.accPaid)) / SCALE;
        account.accPaid = acc;
        _;
    }

    modifier running() {
        require(!paused, "VornStaking: paused");
        _;
    }

    function setPaused(bool isPaused) external {
        paused = isPaused;
    }

    function setRewardRate(uint256 rewardRate_) external settled(address(0)) {
        rewardRate = rewardRate_;
    }

    /// As if the stake had earned it in earlier days.
    function addReward(address owner, uint256 amount) external settled(owner) {
        accounts[owner].reward += amount;
    }

    function stake(uint256 amount) external running settled(msg.sender) {
        require(amount > 0, "VornStaking: nothing to stake");
        require(vornToken.transferFrom(msg.sender, address(this), amount), "VornStaking: not paid");
        accounts[msg.sender].staked += amount;
        totalStaked += amount;
        emit Staked(msg.sender, amount);
    }

    /// The keeper adds the reward to the stake once it has reached the minimum, at most once in each interval.
    function enableAutoCompound(uint256 minimum, uint256 interval) external running settled(msg.sender) {
        Account storage account = accounts[msg.sender];
        require(account.staked > 0, "VornStaking: nothing staked");
        account.isAutomatic = true;
        account.minimum = minimum;
        account.interval = interval;
        account.compoundedAt = block.timestamp;
        emit AutoCompoundChanged(msg.sender, true, minimum, interval);
    }

    function disableAutoCompound() external {
        accounts[msg.sender].isAutomatic = false;
        emit AutoCompoundChanged(msg.sender, false, 0, 0);
    }

    function compound() external running settled(msg.sender) {
        require(compoundReward(msg.sender) > 0, "VornStaking: no reward");
    }

    /// What is not due is passed over, so that one account does not keep the others waiting.
    function compoundFor(address[] calldata owners) external running {
        require(msg.sender == keeper, "VornStaking: not the keeper");
        for (uint256 i = 0; i < owners.length; i++) compoundDue(owners[i]);
    }

    /// These work also while the contract is paused.
    function withdraw(uint256 amount) external settled(msg.sender) {
        takeOut(amount);
    }

    function getReward() external settled(msg.sender) {
        payReward();
    }

    function exit() external settled(msg.sender) {
        takeOut(accounts[msg.sender].staked);
        payReward();
    }

    function accountOf(address owner)
        external
        view
        returns (
            uint256 staked,
            uint256 reward,
            bool isAutomatic,
            uint256 minimum,
            uint256 interval,
            uint256 compoundedAt
        )
    {
        Account storage account = accounts[owner];
        reward = account.reward + (account.staked * (currentAcc() - account.accPaid)) / SCALE;
        return (account.staked, reward, account.isAutomatic, account.minimum, account.interval, account.compoundedAt);
    }

    function currentAcc() private view returns (uint256) {
        if (totalStaked == 0) return acc;
        return acc + ((block.timestamp - updatedAt) * rewardRate * SCALE) / totalStaked;
    }

    function compoundDue(address owner) private settled(owner) {
        Account storage account = accounts[owner];
        bool isDue = account.isAutomatic && block.timestamp >= account.compoundedAt + account.interval;
        if (isDue && account.reward > 0 && account.reward >= account.minimum) compoundReward(owner);
    }

    function compoundReward(address owner) private returns (uint256 reward) {
        Account storage account = accounts[owner];
        reward = takeReward(account);
        if (reward == 0) return 0;
        account.staked += reward;
        account.compoundedAt = block.timestamp;
        totalStaked += reward;
        emit Compounded(owner, reward);
    }

    function takeOut(uint256 amount) private {
        Account storage account = accounts[msg.sender];
        require(amount > 0 && amount <= account.staked, "VornStaking: more than is staked");
        account.staked -= amount;
        totalStaked -= amount;
        if (account.staked == 0) account.isAutomatic = false;
        require(vornToken.transfer(msg.sender, amount), "VornStaking: not delivered");
        emit Withdrawn(msg.sender, amount);
    }

    function payReward() private {
        uint256 reward = takeReward(accounts[msg.sender]);
        if (reward == 0) return;
        require(vornToken.transfer(msg.sender, reward), "VornStaking: not delivered");
        emit RewardPaid(msg.sender, reward);
    }

    /// What others have staked is nobody's reward.
    function takeReward(Account storage account) private returns (uint256 reward) {
        reward = account.reward;
        require(vornToken.balanceOf(address(this)) >= totalStaked + reward, "VornStaking: out of rewards");
        account.reward = 0;
    }
}
